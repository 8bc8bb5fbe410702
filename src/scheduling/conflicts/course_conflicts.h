#pragma once
// Which courses could share a period: how many students would be in two places if they did.
#include <set>
#include <span>

#include "scheduling/engine/co_requests.h"

namespace scheduling {
class CourseConflicts {
 public:
  CourseConflicts(std::vector<RunStudent>, TimeFrame);  // the StudentRun must outlive it

  struct Total {
    int course, conflicts;
  };
  // The requested courses that have at most this many conflicts with the picked ones, by number.
  std::vector<Total> atMost(int conflicts, std::span<const int> picked) const;
  // Lists a student once for each of those conflicts.
  std::vector<RunStudent> studentsOf(int course, std::span<const int> picked) const;

 private:
  int between(int course, int other) const;

  std::vector<RunStudent> students_;
  TimeFrame frame_;
  CoRequests requests_;
  std::vector<std::set<EligibleTime>> times_{CourseCount};  // of each course's sections
};
}  // namespace scheduling
