#include "attendance/periods/edit/period_windows.h"
#include "attendance/periods/posting/classroom_attendance.h"
#include "attendance/periods/posting/mass_assign.h"
#include "attendance/periods/reports/period_reports.h"
#include "attendance/reasons/reasons_dialog.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "shell/commands.h"

namespace {
using enum Right;

constexpr Command data[] = {
    {3901, "Edit Attendance", Run<EditPeriodAttendanceCommand>, {}, Login::OneSchool},
    {3902, "Edit Reasons and Cutoffs", Run<ReasonsAndCutoffsDialog>},
    Line,
    {3904, "Classroom Attendance", Run<ClassroomAttendanceCommand>},
    {3905, "Mass Assign Attendance", Run<MassAssignAttendanceCommand>, Changes(PeriodAttendance), Login::OneSchool,
     false, District_MassAssignsPeriodAttendance},
};
constexpr Command reports[] = {
    {4101, "Day", Run<PeriodReportForADayCommand>},
    {4102, "Student", Run<PeriodReportForAStudentCommand>},
    {4103, "Reason", Run<PeriodReportForAReasonCommand>},
    {4104, "Absent / Tardy Check", Run<PeriodAbsentTardyCheckCommand>},
    Line,
    {4106, "Lunch Count / Attendance By Teacher", Run<LunchCountByTeacherCommand>, {}, Login::OneSchool},
};
}  // namespace

const CommandMenu PeriodAttendanceMenu{"Data", data, Reads(PeriodAttendance)},
    PeriodAttendanceReportsMenu{"Reports", reports, Reads(PeriodAttendance)};
