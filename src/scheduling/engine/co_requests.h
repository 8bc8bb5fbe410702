#pragma once
// Which courses students take together, and whether their sections could ever meet: for planning the master schedule.
#include <cstdint>
#include <vector>

#include "scheduling/engine/time_frame.h"
#include "students/runs/student_run.h"

namespace scheduling {
// The course of each slot that counts. With EntireYear, a course that runs all year counts once.
std::vector<int> FilterScheduleByTimeFrame(const StuSchedGradesRec&, TimeFrame);

class CoRequests {
 public:
  CoRequests(const std::vector<RunStudent>&, TimeFrame);
  int together(int course, int other) const { return pairs_[course * CourseCount + other]; }  // pairs of slots
  bool isRequested(int course) const { return together(course, course) > 0; }

 private:
  std::vector<int> pairs_ = std::vector<int>(CourseCount * CourseCount);
};

// When a section may be scheduled, whatever its period.
struct EligibleTime {
  std::uint16_t twelfths = 0, days = 0;
  bool canMeet(const EligibleTime& other) const { return twelfths & other.twelfths && days & other.days; }
  auto operator<=>(const EligibleTime&) const = default;
};
EligibleTime eligibleTimeOf(int course, int section);  // the section must be in use
}  // namespace scheduling
