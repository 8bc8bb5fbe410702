#include "office/student_data/active_box_warning.h"

#include "attendance/special_days.h"
#include "platform/alerts.h"
#include "session/rights.h"
#include "session/school_calendar.h"
#include "session/student_index.h"

namespace {
// Whether today is between the first and the last school day of the student's grade.
bool isSchoolYearOf(int recordNumber) {
  const auto calendar = SchoolCalendar::load();
  if (!calendar || !LoadSpecialAttAllGrades()) return false;
  AttendanceRec ofGrade;
  ApplySpecialDaysToAttendance(recordNumber, {}, ofGrade);
  bool hasBegun = false, goesOn = false;
  for (int day = 1; day <= SchoolDayCount; ++day) {
    const Seconds1904 date = calendar->date(day);
    if (!date || !isMemberDay(ofGrade.AttendanceValue[static_cast<std::size_t>(day - 1)])) continue;
    hasBegun |= date <= Date_Today();
    goesOn |= date >= Date_Today();
  }
  return hasBegun && goesOn;
}
}  // namespace

void WarnIfAttendanceDiffers(int recordNumber) {
  const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(recordNumber)];
  const bool isCounted = IsActiveGradeStudentInBuilding(student) && !student.IsLeftOutOfAttendance;
  AttendanceRec attendance;
  if (!isCounted || !MayRead(Right::Attendance) ||
      ReadAttendanceRecord(recordNumber, false, attendance) == Access::Failed)
    return;
  const bool isHere = isMemberDay(attendance.AttendanceValue.back());
  if (student.IsMember && !isHere)
    WarningBox(
        "Attendance still shows that this student has left.  To count the days since the return, choose Re-enter "
        "Student.");
  if (!student.IsMember && isHere && isSchoolYearOf(recordNumber))
    WarningBox("Attendance still counts this student as present.  If the student has left, choose Drop Student, too.");
}
