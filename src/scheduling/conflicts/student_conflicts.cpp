#include "scheduling/conflicts/student_conflicts.h"

#include <algorithm>
#include <iterator>

#include "scheduling/engine/conflict_groups.h"

namespace scheduling {
std::vector<ConflictRequest> conflictsOf(const StuSchedGradesRec& schedule, const SectionMasks& masks, RunRules rules,
                                         Blame blame, Patience& patience) {
  rules.samePeriod = false;
  const StudentRequests student = buildRequests(schedule, masks);
  std::vector<Request> requests = student.requests, staying;
  for (Request& request : requests)
    if (masks.frame() == EntireYear && request.lockedTerm != Term::None) {  // here it counts as a course by itself
      request.part = 0;
      request.offered = masks.offered(request.course);
    }
  for (const ScheduleSlot& slot : student.staying)
    if (const Choice* seat = masks.find(slot.course, slot.section))
      staying.push_back({.course = slot.course, .choices = {seat}, .lockedSection = slot.section});

  const auto meet = [](const Request& stays, const Choice* choice) {
    return stays.choices.front()->cells.meets(choice->cells);
  };
  std::vector<Request> beside = requests;  // with only the choices that fit around the classes that stay
  std::vector<const Request*> order, blamed;
  for (Request& request : beside) {
    const bool hadChoices = !request.choices.empty();
    for (const Request& stays : staying)
      if (request.lockedSection == 0)
        std::erase_if(request.choices, [&](const Choice* choice) { return meet(stays, choice); });
    (hadChoices && request.choices.empty() ? blamed : order).push_back(&request);
  }
  sortRequests(order, Ties::Ascending);
  if (order.size() >= 2 && !findPlacement(order, rules, {}, patience)) {
    const auto group = blame == Blame::Found ? cannotSitTogether(order, rules, patience) : order;
    std::ranges::copy(group.empty() ? order : group, std::back_inserter(blamed));  // empty: no small group is to blame
  }
  if (blamed.empty()) return {};

  std::vector<ConflictRequest> conflicts;
  for (std::size_t n = 0; n < requests.size(); ++n)
    conflicts.push_back({requests[n], std::ranges::count(blamed, &beside[n]) > 0});
  for (const Request& stays : staying) {
    const auto isInTheWay = [&](const ConflictRequest& conflict) {
      return conflict.isToBlame && conflict.request.lockedSection == 0 &&
             std::ranges::any_of(conflict.request.choices, [&](const Choice* choice) { return meet(stays, choice); });
    };
    if (std::ranges::any_of(conflicts, isInTheWay)) conflicts.push_back({stays, true});
  }
  return conflicts;
}
}  // namespace scheduling
