#include "office/student_data/active_box_warning.h"

#include "platform/alerts.h"
#include "session/rights.h"
#include "session/school_calendar.h"
#include "session/student_index.h"
#include "students/records/attendance_record.h"

namespace {
bool isSchoolYear() {
  const auto calendar = SchoolCalendar::load();
  return calendar && calendar->date(1) <= Date_Today() && calendar->onOrAfter(Date_Today()) > 0;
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
  if (!student.IsMember && isHere && isSchoolYear())
    WarningBox("Attendance still counts this student as present.  If the student has left, choose Drop Student, too.");
}
