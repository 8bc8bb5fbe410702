#pragma once
// Window: whose schedule a window shows, and whether it can be changed.
#include "platform/dialogs.h"
#include "scheduling/edited_schedule.h"
#include "session/record_access.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace scheduling {
inline constexpr const char* ScheduleIsFull = "This schedule is full: it has room for 60 courses.";

inline void ShowScheduleHeading(const StudentSummaryRecord& student) {
  constexpr ItemId number = 2501, name = 2502, grade = 2503;
  DlgItem_SetText(number, std::to_string(student.StudentID));
  DlgItem_SetText(name, FormatStudentName_LastFirstM(student));
  DlgItem_SetText(grade, GradeCodeText(student.Grade));
}

// For windows on the schedules and grades of one student after the other.
inline RecordAccess::Kind AccessToSchedule() {
  const Right right = MayChange(Right::Schedules) ? Right::Schedules : Right::Grades;
  return {.mark = 2504, .right = right, .record = "this schedule", .data = "schedules and grades"};
}

inline void ShowAccess(RecordAccess& access, const EditedSchedule& schedule) {
  if (schedule.isFree) return access.showFree([&] { return IsAsStored(schedule); });
  access.show(schedule.access == Access::Locked, names::ScheduleGrades, schedule.recordNumber);
  access.pause();  // leaves the note at once: a question may follow
}

// What was typed stands there already, or was taken back: a class's grades need not wait until he goes on.
inline void ReleaseUnchanged(RecordAccess& access, EditedSchedule& schedule) {
  if (schedule.isChanged() || schedule.access != Access::Locked) return;
  LeaveSchedule(schedule);
  schedule.isFree = true;
  ShowAccess(access, schedule);
}
}  // namespace scheduling
