#include "scheduling/engine/pair_rules.h"

namespace scheduling {
PairRules::PairRules(std::span<const Request* const> order, const PairRules& previous, RunRules rules)
    : courseTerms_(order.back()->courseTerms) {
  const Request& request = *order.back();
  const int place = static_cast<int>(order.size()) - 1;
  for (int earlier = 0; rules.samePeriod && request.part != 0 && earlier < place; ++earlier)
    if (order[earlier]->course == request.course && order[earlier]->part != 0) periodPartner = earlier;

  if (place == 0 || previous.termPartner >= 0) return;  // a request belongs to one pair at most
  const Request& first = *order[place - 1];
  if (first.course != request.course || first.part != 0 || first.choices.empty()) return;
  const TermType term = first.choices.front()->term;
  if ((rules.quarters && IsQuarter(term) && first.timesAsked <= 2) || (rules.trimesters && IsTrimester(term)))
    termPartner = place - 1;
}

bool PairRules::allowsTerms(TermType first, TermType second) const {
  if (!IsQuarter(first)) return first != second;
  const TermType otherHalf = first == Term::Qtr1 || first == Term::Qtr3 ? first + 1 : first - 1;
  return second == otherHalf || !(courseTerms_ >> otherHalf & 1);
}
}  // namespace scheduling
