#pragma once
// Finds sections for requests so that no two meet.
//
// Finds the same answer as a depth-first walk through all combinations, request by request and choice by choice in the
// order given. It skips only branches that can't contain the answer. tests/scheduling/engine checks it against the
// plain walk.
#include <functional>
#include <span>

#include "scheduling/engine/pair_rules.h"

namespace scheduling {
// Asks its function every few thousand steps whether to go on. Once the answer is no, every search ends right away.
class Patience {
 public:
  explicit Patience(std::function<bool()> goOn = {}) : goOn_(std::move(goOn)) {}
  bool step() {  // false: give up
    if (++steps_ % 4096 == 0 && goOn_ && !isOver_) isOver_ = !goOn_();
    return !isOver_;
  }
  bool isOver() const { return isOver_; }

 private:
  std::function<bool()> goOn_;
  unsigned steps_ = 0;
  bool isOver_ = false;
};

struct Goal {
  enum class Pick { First, Last, LeastFilled /* the first of those */ } pick = Pick::First;
  enum class Full { Allowed, None, AtLeastOne } full = Full::Allowed;  // full sections, except locked ones
  bool balance = false;        // the halves of the year differ by one period at most
  bool keptPeriods = false;    // a part meets in its Request::keptPeriod
  bool prerequisites = false;  // Request::after
};

// By index in `order`. None: there is no such placement, or patience ended before one was found.
std::optional<Placement> findPlacement(std::span<const Request* const> order, RunRules, Goal, Patience&);

bool TermsInOrder(const Choice& first, const Choice& second);  // the first ends before the second begins

// The first request in the order that does not come after its prerequisites; null: all do.
const Request* firstBeforePrerequisites(std::span<const Request* const> order, const Placement&);

// Calls work.operator()<Words>() with just enough words (2, 4 or all) for these requests' cells.
auto withCellWords(std::span<const Request* const> requests, const auto& work) {
  int words = 0;
  for (const Request* request : requests)
    if (!request->choices.empty()) words = request->choices.front()->cellWords;
  if (words <= 2) return work.template operator()<2>();
  if (words <= 4) return work.template operator()<4>();
  return work.template operator()<MostCellWords>();
}
}  // namespace scheduling
