#include "attendance/reasons/reasons_dialog.h"
#include "session/session.h"
#include "shell/commands.h"

namespace {
using enum Right;

constexpr Command data[] = {
    {3901, "Edit Attendance"},
    {3902, "Edit Reasons and Cutoffs", Run<ReasonsAndCutoffsDialog>},
    Line,
    {3904, "Classroom Attendance"},
    {3905, "Mass Assign Attendance", nullptr, Changes(PeriodAttendance), Login::Any, false,
     [] { return DistrictNumber == 2333; }},
};
constexpr Command reports[] = {
    {4101, "Day"},
    {4102, "Student"},
    {4103, "Reason"},
    {4104, "Absent / Tardy Check"},
    Line,
    {4106, "Lunch Count / Attendance By Teacher"},
};
}  // namespace

const CommandMenu PeriodAttendanceMenu{"Data", data, Reads(PeriodAttendance)},
    PeriodAttendanceReportsMenu{"Reports", reports, Reads(PeriodAttendance)};
