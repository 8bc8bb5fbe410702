#include "exports/export_all_files.h"

#include "attendance/periods/reports/period_reports.h"
#include "attendance/reports/report_for_a_student.h"
#include "exports/export_files.h"
#include "grades/report_cards/report_cards.h"
#include "platform/alerts.h"
#include "scheduling/course_list/directory_files.h"
#include "scheduling/student_forms/student_schedules.h"
#include "session/login.h"
#include "session/session.h"
#include "staff/teachers/teacher_prints.h"
#include "students/runs/shared_run.h"

void ExportAllFiles() {
  using enum Right;
  if (!Login_IsOneSchool()) return;  // at the district there are no courses
  if (!exports::mayExport({Schedules, Attendance, Grades, PeriodAttendance})) return;
  if (!ExportTeachersAndRoomsFiles() || !ExportsMenu_CourseDirectory()) return;
  const auto students = StudentRun::load(Rows::Contacts | Rows::Attendance | Rows::Schedules);
  if (!students) return;
  const SharedRun readOnce(*students);
  if (ExportsMenu_StudentSchedules() && ExportReportForAStudentAllStudents() && ExportReportCardText() &&
      (!PeriodAttendanceInUse || ExportPeriodAttendanceForAllStudents()))
    WarningBox("All files were exported to the selected destination.");
}
