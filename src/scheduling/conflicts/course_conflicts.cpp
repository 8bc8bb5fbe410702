#include "scheduling/conflicts/course_conflicts.h"

#include <algorithm>

namespace scheduling {
CourseConflicts::CourseConflicts(std::vector<RunStudent> students, TimeFrame frame)
    : students_(std::move(students)), frame_(frame), requests_(students_, frame) {
  for (int course = 1; course < CourseCount; ++course)
    for (const int section : ListSectionsInUseSorted(course)) times_[course].insert(eligibleTimeOf(course, section));
}

int CourseConflicts::between(int course, int other) const {
  const int together = requests_.together(course, other);
  if (together == 0) return 0;
  for (const EligibleTime& time : times_[course])
    for (const EligibleTime& otherTime : times_[other])
      if (time.canMeet(otherTime)) return together;
  return 0;
}

std::vector<CourseConflicts::Total> CourseConflicts::atMost(int conflicts, std::span<const int> picked) const {
  std::vector<Total> totals;
  for (int course = 1; course < CourseCount; ++course) {
    if (!requests_.isRequested(course)) continue;
    int sum = 0;
    for (const int other : picked) sum += between(course, other);
    if (sum <= conflicts) totals.push_back({course, sum});
  }
  return totals;
}

std::vector<RunStudent> CourseConflicts::studentsOf(int course, std::span<const int> picked) const {
  std::vector<RunStudent> found;
  for (const RunStudent& student : students_) {
    const std::vector<int> courses = FilterScheduleByTimeFrame(*student.grades, frame_);
    const auto conflicts = [&](int other) {
      return between(course, other) > 0 && std::ranges::count(picked, other) > 0;
    };
    found.insert(found.end(), std::ranges::count(courses, course) * std::ranges::count_if(courses, conflicts), student);
  }
  return found;
}
}  // namespace scheduling
