#include "scheduling/engine/co_requests.h"

#include "scheduling/schedule_rows.h"

namespace scheduling {
std::vector<int> FilterScheduleByTimeFrame(const StuSchedGradesRec& schedule, TimeFrame frame) {
  std::vector<int> courses;
  for (const ScheduleSlot& slot : takenSlots(schedule)) {
    const bool isAgain = !courses.empty() && courses.back() == slot.course;
    const bool isFurtherPart = frame == EntireYear && isAgain && IsYearLongCourse(allCourses[slot.course]);
    if (!isFurtherPart && !isBeforeTimeFrame(slot, frame)) courses.push_back(slot.course);
  }
  return courses;
}

CoRequests::CoRequests(const std::vector<RunStudent>& students, TimeFrame frame) {
  for (const RunStudent& student : students) {
    const std::vector<int> courses = FilterScheduleByTimeFrame(*student.grades, frame);
    for (const int course : courses)
      for (const int other : courses) ++pairs_[course * CourseCount + other];
  }
}

EligibleTime eligibleTimeOf(int course, int section) {
  EligibleTime time{.days = SectionInUse(course, section)->DaysMet};
  for (const TermType term : GetSectionEligibleTermTypes(course, section)) time.twelfths |= TermMask(term);
  return time;
}
}  // namespace scheduling
