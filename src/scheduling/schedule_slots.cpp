#include "scheduling/schedule_slots.h"

#include <algorithm>
#include <numeric>
#include "session/course_table.h"

#include "session/preferences.h"
#include "sql/locks.h"

ScheduleLine ScheduleLineOf(const ScheduleSlot& slot) {
  return {.Term = static_cast<TermType>(GetSectionTerm(slot.course, slot.section).value_or(Term::None)),
          .Course = slot.course,
          .Period = static_cast<std::int16_t>(GetSectionPeriod(slot.course, slot.section).value_or(0)),
          .Section = slot.section};
}

std::vector<int> SlotsInScheduleOrder(const StuSchedGradesRec& schedule) {
  std::vector<int> slots(schedule.slots.size());
  std::iota(slots.begin(), slots.end(), 0);
  std::ranges::stable_sort(slots, ScheduleLineBefore, [&](int slot) { return ScheduleLineOf(schedule.slots[slot]); });
  return slots;
}

ScheduleSlot* FirstEmptySlot(StuSchedGradesRec& schedule) {
  const auto empty = std::ranges::find(schedule.slots, 0, &ScheduleSlot::course);
  return empty == schedule.slots.end() ? nullptr : &*empty;
}

bool HasCourse(const StuSchedGradesRec& schedule, int course) {
  return std::ranges::find(schedule.slots, course, &ScheduleSlot::course) != schedule.slots.end();
}

std::vector<ScheduleSlot> FilledSlots(const StuSchedGradesRec& schedule) {
  std::vector<ScheduleSlot> slots;
  for (const ScheduleSlot& slot : schedule.slots)
    if (slot.course != 0) slots.push_back(slot);
  std::ranges::stable_sort(slots, {}, &ScheduleSlot::course);
  return slots;
}

std::vector<int> CoursesOfferedTo(int grade) {
  std::vector<int> courses;
  for (int course = 1; course < CourseCount; ++course)
    if (allCourses[course].GradeLevelFlag >> grade & 1) courses.push_back(course);
  if (Preferences.CourseSort == 1)
    std::ranges::stable_sort(courses, {}, [](int course) { return allCourses[course].CourseName.view(); });
  return courses;
}

std::optional<ScheduleLock> IsScheduleLocked() {
  SqlErrorList e;
  std::int16_t value = 0;
  if (!SqlSucceeded(SqlGetValue_LOCK_TABLES(e, value, names::Lock_Schedule))) return {};
  return static_cast<ScheduleLock>(value);
}
