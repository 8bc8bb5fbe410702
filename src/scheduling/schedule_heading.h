#pragma once
// Window: whose schedule a window shows, and whether it can be changed.
#include "platform/dialogs.h"
#include "session/student_index.h"
#include "sql/locks.h"
#include "students/student_values.h"

namespace scheduling {
inline constexpr const char* ScheduleIsFull = "This schedule is full: it has room for 60 courses.";

inline void ShowScheduleHeading(const StudentSummaryRecord& student, Access access = Access::Locked) {
  constexpr ItemId number = 2501, name = 2502, grade = 2503, readOnly = 2504;
  DlgItem_SetText(number, std::to_string(student.StudentID));
  DlgItem_SetText(name, FormatStudentName_LastFirst(student));
  DlgItem_SetText(grade, GradeCodeText(student.Grade));
  DlgItem_Show(readOnly, access != Access::Locked);
}
}  // namespace scheduling
