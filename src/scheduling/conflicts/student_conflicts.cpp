#include "scheduling/conflicts/student_conflicts.h"

#include <algorithm>

#include "scheduling/engine/conflict_groups.h"

namespace scheduling {
std::vector<ConflictRequest> conflictsOf(const StuSchedGradesRec& schedule, const SectionMasks& masks, RunRules rules,
                                         Blame blame, Patience& patience) {
  rules.samePeriod = false;
  std::vector<Request> requests = buildRequests(schedule, masks).requests;
  std::vector<const Request*> order;
  for (Request& request : requests) {
    if (masks.frame() == EntireYear && request.lockedTerm != Term::None) {  // here it counts as a course by itself
      request.part = 0;
      request.offered = masks.offered(request.course);
    }
    order.push_back(&request);
  }
  sortRequests(order, Ties::Ascending);
  if (order.size() < 2 || findPlacement(order, rules, {}, patience)) return {};

  const std::vector<const Request*> blamed = blame == Blame::Found ? cannotSitTogether(order, rules, patience) : order;
  std::vector<ConflictRequest> conflicts;
  for (const Request& request : requests)
    conflicts.push_back({request, blamed.empty() || std::ranges::count(blamed, &request) > 0});
  return conflicts;
}
}  // namespace scheduling
