#include "scheduling/engine/placement.h"

#include <algorithm>

#include "scheduling/engine/conflict_groups.h"

namespace scheduling {
namespace {
struct Pass {
  bool balance, samePeriod;
};

std::vector<Pass> passesOf(TimeFrame frame, bool samePeriod) {
  std::vector<Pass> passes;
  for (const Pass pass : {Pass{true, true}, Pass{false, true}, Pass{true, false}, Pass{false, false}})
    if ((!pass.balance || frame == EntireYear) && (!pass.samePeriod || samePeriod)) passes.push_back(pass);
  return passes;
}

// One pass: searches, drops what can't be placed together, and searches again.
class Attempts {
 public:
  Attempts(const StudentRequests& student, const SectionMasks& masks, RunRules rules, Pass pass, Patience& patience)
      : requests_(student.requests),
        rules_{pass.samePeriod, rules.quarters, rules.trimesters},
        goal_{.pick = masks.frame() == EntireYear ? Goal::Pick::First : Goal::Pick::LeastFilled,
              .full = Goal::Full::None,
              .balance = pass.balance,
              .keptPeriods = pass.samePeriod,
              .prerequisites = true},
        patience_(patience) {
    for (const Request& request : requests_) active_.push_back(&request);
    for (const ScheduleSlot& slot : student.staying)
      if (const Choice* seat = masks.find(slot.course, slot.section)) keepClearOf(*seat);
  }

  bool run(Ties ties, Placed& result) {  // false: nothing could be placed
    for (bool hasAll = true; !active_.empty() && !patience_.isOver(); hasAll = false) {
      std::vector<const Request*> order = active_;
      sortRequests(order, ties);
      if (const std::optional<Placement> found = findPlacement(order, rules_, goal_, patience_)) {
        for (std::size_t n = 0; n < order.size(); ++n) result.placement[order[n] - requests_.data()] = (*found)[n];
        return true;
      }
      if (hasAll) explain(order, result);
      const std::vector<const Request*> blamed = cannotSitTogether(active_, rules_, patience_);
      if (blamed.empty()) break;
      for (const Request* request : blamed) std::erase(active_, request);
      for (const Request* request : blamed)
        if (request->lockedSection != 0) {
          keepClearOf(*request->choices.front());
          seated_.push_back(request);
        }
      for (Request& request : requests_) keepAfterSeats(request);
    }
    return false;
  }

 private:
  void keepClearOf(const Choice& seat) {
    for (Request& request : requests_)
      leaveOut(request, [&](const Choice& choice) { return choice.cells.meets(seat.cells); });
  }

  // Respects prerequisites that are not searched for, because the student is locked into them.
  void keepAfterSeats(Request& request) {
    for (const std::vector<int>& group : request.after) {
      const auto isOfGroup = [&](const Request* other) {
        return other->course != request.course && std::ranges::count(group, other->course) > 0;
      };
      if (std::ranges::none_of(seated_, isOfGroup) || std::ranges::any_of(active_, isOfGroup)) continue;
      leaveOut(request, [&](const Choice& choice) {
        return std::ranges::none_of(seated_, [&](const Request* other) {
          return isOfGroup(other) && TermsInOrder(*other->choices.front(), choice);
        });
      });
    }
  }

  // A request that has no other time is dropped.
  void leaveOut(Request& request, const auto& isRefused) {
    if (request.lockedSection != 0) return;
    const auto refused = [&](const Choice* choice) { return isRefused(*choice); };
    if (std::erase_if(request.choices, refused) > 0 && request.choices.empty()) std::erase(active_, &request);
  }

  // Looks for the last placement that fails only because a section is full, and names that course. Same for
  // prerequisites.
  void explain(const std::vector<const Request*>& order, Placed& result) const {
    Goal goal = goal_;
    goal.pick = Goal::Pick::Last;
    goal.prerequisites = false;
    if (std::ranges::any_of(order, [](const Request* request) { return !request->after.empty(); }))
      if (const std::optional<Placement> found = findPlacement(order, rules_, goal, patience_))
        result.prerequisiteCourse = firstBeforePrerequisites(order, *found)->course;

    goal.full = Goal::Full::AtLeastOne;
    if (const std::optional<Placement> found = findPlacement(order, rules_, goal, patience_)) {
      std::size_t n = 0;
      while (!order[n]->isRefusedBy(*(*found)[n])) ++n;
      result.fullCourse = order[n]->course;
    }
  }

  std::vector<Request> requests_;
  std::vector<const Request*> active_;
  std::vector<const Request*> seated_;  // locked into a section, but not active: they conflict with others
  const RunRules rules_;
  const Goal goal_;
  Patience& patience_;
};

bool holdInGradedTerm(Request& request) {  // false: it has no grades, or no other term
  return request.gradedTerm != Term::None &&
         std::erase_if(request.choices, [&](const Choice* choice) { return choice->term != request.gradedTerm; }) > 0;
}

auto countUnplaced(const Placed& placed) { return std::ranges::count(placed.placement, nullptr); }
}  // namespace

Placed place(const StudentRequests& student, const SectionMasks& masks, RunRules rules, Ties ties, Patience& patience) {
  Placed result{Placement(student.requests.size())};
  for (const Pass pass : passesOf(masks.frame(), rules.samePeriod))
    if (Attempts(student, masks, rules, pass, patience).run(ties, result)) return result;
  result.timedOut = patience.isOver();
  return result;
}

Placed placeKeepingGrades(const StudentRequests& student, const SectionMasks& masks, RunRules rules, Ties ties,
                          Patience& patience) {
  StudentRequests held = student;
  std::vector<std::size_t> graded;  // the requests that could go into another term
  for (std::size_t n = 0; n < held.requests.size(); ++n)
    if (holdInGradedTerm(held.requests[n])) graded.push_back(n);
  const Placed keeping = place(held, masks, rules, ties, patience);
  if (graded.empty() || countUnplaced(keeping) == 0) return keeping;
  Placed best = place(student, masks, rules, ties, patience);
  if (countUnplaced(best) >= countUnplaced(keeping)) return keeping;

  held = student;
  for (const std::size_t n : graded) {  // each goes back into its term if that costs no request its place
    holdInGradedTerm(held.requests[n]);
    if (!best.placement[n] || best.placement[n]->term == held.requests[n].gradedTerm) continue;
    if (Placed other = place(held, masks, rules, ties, patience); countUnplaced(other) <= countUnplaced(best))
      best = std::move(other);
    else
      held.requests[n] = student.requests[n];
  }
  return best;
}
}  // namespace scheduling
