#pragma once
// The scheduler's search, written as plainly as possible: it tries every combination and checks every rule on each.
// What it finds is the right answer by definition.
#include <algorithm>
#include <chrono>
#include <set>

#include "scheduling/engine/placement.h"
#include "session/admin_info.h"

namespace scheduling {
class PlainSearch {
 public:
  using Clock = std::chrono::steady_clock;
  PlainSearch(const SectionMasks& masks, RunRules rules, Clock::duration forATry = std::chrono::hours(1))
      : masks_(masks), rules_(rules), forATry_(forATry) {}

  Placed place(const StudentRequests& student, Ties ties) {
    Placed result{Placement(student.requests.size())};
    const bool prefersSamePeriod = rules_.samePeriod, isYear = masks_.frame() == EntireYear;
    for (const bool samePeriod : {true, false})
      for (const bool balance : {true, false}) {
        if ((samePeriod && !prefersSamePeriod) || (balance && !isYear)) continue;
        rules_.samePeriod = samePeriod;
        balance_ = balance;
        if (pass(student, ties, result)) return result;
      }
    return result;
  }

 private:
  using Requests = std::vector<const Request*>;

  bool pass(const StudentRequests& student, Ties ties, Placed& result) {
    std::vector<Request> requests = student.requests;
    Requests active, seated;
    for (const Request& request : requests) active.push_back(&request);
    const auto sitsIn = [&](const Choice& seat) {
      for (Request& request : requests)
        if (!request.lockedSection &&
            std::erase_if(request.choices, [&](auto* choice) { return meet(*choice, seat); }) &&
            request.choices.empty())
          std::erase(active, &request);
    };
    for (const ScheduleSlot& slot : student.staying)
      if (const Choice* seat = masks_.find(slot.course, slot.section)) sitsIn(*seat);

    for (bool hasAll = true; !active.empty(); hasAll = false) {
      begin(active, ties);
      walk([&] { return accept() && masks_.frame() == EntireYear; });
      for (std::size_t n = 0; n < best_.size(); ++n) result.placement[order_[n] - requests.data()] = best_[n];
      if (!best_.empty()) return true;
      if (hasAll && fullCourse_) result.fullCourse = fullCourse_;
      if (hasAll && prerequisiteCourse_) result.prerequisiteCourse = prerequisiteCourse_;
      std::set<const Request*> blamed;
      for (std::size_t size = 2; blamed.empty() && size < std::min<std::size_t>(active.size(), 7); ++size)
        blameGroups(active, {}, size, blamed);
      if (blamed.empty()) break;
      std::erase_if(active, [&](const Request* request) { return blamed.contains(request); });
      for (const Request* request : blamed)
        if (request->lockedSection) {
          sitsIn(*request->choices.front());
          seated.push_back(request);
        }
      for (Request& request : requests)
        for (const std::vector<int>& group : request.after) {
          const auto before = [&](const Requests& some) {
            Requests found = some;
            std::erase_if(found, [&](const Request* other) {
              return other->course == request.course || !std::ranges::count(group, other->course);
            });
            return found;
          };
          const Requests seats = before(seated);
          if (request.lockedSection || seats.empty() || !before(active).empty()) continue;
          const auto isTooEarly = [&](const Choice* choice) {
            return std::ranges::none_of(seats, [&](const Request* seat) {
              const std::uint16_t twelfths = seat->choices.front()->twelfths;
              return !(twelfths & choice->twelfths) && twelfths >= choice->twelfths;
            });
          };
          if (std::erase_if(request.choices, isTooEarly) && request.choices.empty()) std::erase(active, &request);
        }
    }
    return false;
  }

  void blameGroups(std::span<const Request* const> rest, Requests group, std::size_t size,
                   std::set<const Request*>& blamed) {
    if (group.size() == size) {
      begin(group, Ties::Ascending);
      if (!walk([] { return true; })) blamed.insert(group.begin(), group.end());
      return;
    }
    group.emplace_back();
    for (std::size_t n = 0; n < rest.size(); ++n) {
      group.back() = rest[n];
      blameGroups(rest.subspan(n + 1), group, size, blamed);
    }
  }

  void begin(const Requests& requests, Ties ties) {
    order_ = requests;
    sortRequests(order_, ties);
    now_.clear();
    best_.clear();
    fullCourse_ = prerequisiteCourse_ = 0;
    tryEnds_ = Clock::now() + forATry_;
  }

  bool walk(const auto& isEnough) {
    if (now_.size() == order_.size()) return isEnough();
    for (const Choice* choice : order_[now_.size()]->choices) {
      now_.push_back(choice);
      if (!lastConflicts() && walk(isEnough)) return true;
      now_.pop_back();
    }
    return ++steps_ % 1024 == 0 && Clock::now() > tryEnds_;  // true: out of time
  }

  static bool meet(const Choice& a, const Choice& b) {
    return a.periods & b.periods && a.twelfths & b.twelfths && a.days & b.days;
  }

  bool lastConflicts() const {
    const std::size_t last = now_.size() - 1;
    for (std::size_t n = 0; n < last; ++n) {
      const bool areParts = order_[n]->course == order_[last]->course && order_[n]->part && order_[last]->part;
      if (meet(*now_[n], *now_[last]) || (rules_.samePeriod && areParts && now_[n]->period != now_[last]->period))
        return true;
    }
    for (std::size_t n = 0; (rules_.quarters || rules_.trimesters) && n < last; ++n) {
      const Request& request = *order_[n];
      if (request.part || request.course != order_[n + 1]->course) continue;
      const TermType term = now_[n]->term, next = now_[n + 1]->term;
      if (rules_.quarters && term >= Term::Qtr1 && term <= Term::Qtr4 && request.timesAsked <= 2) {
        const TermType partner = std::array{Term::Qtr2, Term::Qtr1, Term::Qtr4, Term::Qtr3}[term - Term::Qtr1];
        if (next != partner && !ListActiveSectionsSorted(request.course, partner).empty()) return true;
        ++n;
      } else if (rules_.trimesters && term >= Term::Tri1 && term <= Term::Tri3) {
        if (next == term) return true;
        ++n;
      }
    }
    return false;
  }

  int periodsIn(TermType half) const {
    std::uint16_t periods = 0;
    for (const Choice* choice : now_)
      if (choice->twelfths & TermMask(half)) periods |= choice->periods;
    return std::popcount<unsigned>((periods & ~PeriodZero) >> (15 - LastPeriodNumber));
  }

  bool comesAfter(std::size_t place, const std::vector<int>& group) const {
    bool isFound = false;
    for (std::size_t n = 0; n < now_.size(); ++n) {
      if (order_[n]->course == order_[place]->course || !std::ranges::count(group, order_[n]->course)) continue;
      if (!(now_[n]->twelfths & now_[place]->twelfths) && now_[n]->twelfths >= now_[place]->twelfths) return true;
      isFound = true;
    }
    return !isFound;
  }

  bool accept() {
    for (std::size_t n = 0; rules_.samePeriod && n < now_.size(); ++n)
      if (order_[n]->keptPeriod && order_[n]->keptPeriod != now_[n]->period) return false;
    if (balance_ && std::abs(periodsIn(Term::Sem1) - periodsIn(Term::Sem2)) >= 2) return false;
    int seats = 0;
    for (std::size_t n = 0; n < now_.size(); ++n) {
      seats += now_[n]->load;
      if (order_[n]->lockedSection || now_[n]->capacity == 0 || now_[n]->load < now_[n]->capacity) continue;
      fullCourse_ = order_[n]->course;
      return false;
    }
    for (std::size_t n = 0; n < now_.size(); ++n) {
      if (std::ranges::all_of(order_[n]->after, [&](const auto& group) { return comesAfter(n, group); })) continue;
      prerequisiteCourse_ = order_[n]->course;
      return false;
    }
    if (best_.empty() || seats < bestSeats_) {
      best_ = now_;
      bestSeats_ = seats;
    }
    return true;
  }

  const SectionMasks& masks_;
  RunRules rules_;
  const Clock::duration forATry_;
  Clock::time_point tryEnds_;
  unsigned steps_ = 0;
  bool balance_ = false;
  Requests order_;
  Placement now_, best_;
  int bestSeats_ = 0, fullCourse_ = 0, prerequisiteCourse_ = 0;
};
}  // namespace scheduling
