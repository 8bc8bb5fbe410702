#pragma once
// The rules between two requests for the same course. Which two they compare depends only on the order of requests.
#include <span>

#include "scheduling/engine/requests.h"

namespace scheduling {
struct RunRules {
  bool samePeriod = false;  // the parts of a year-long course share a period
  bool quarters = false;    // two quarters of a course make a semester
  bool trimesters = false;  // two trimesters of a course differ
  bool operator==(const RunRules&) const = default;
};

class PairRules {
 public:
  PairRules() = default;
  // For the last of these requests; `previous`: the rules of the one before it.
  PairRules(std::span<const Request* const> order, const PairRules& previous, RunRules);

  int periodPartner = -1, termPartner = -1;  // places in the order; -1: none

  bool allows(const Choice& choice, int earlierPlace, const Choice& earlier) const {
    if (earlierPlace == periodPartner && choice.period != earlier.period) return false;
    return earlierPlace != termPartner || allowsTerms(earlier.term, choice.term);
  }

 private:
  bool allowsTerms(TermType first, TermType second) const;

  unsigned courseTerms_ = 0;
};
}  // namespace scheduling
