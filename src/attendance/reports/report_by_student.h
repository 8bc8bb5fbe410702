#pragma once
// Window: one line of attendance figures for each student, for a range of grades or for those who meet a threshold.
#include "attendance/reports/report_options.h"

void RunReportByStudent();  // the commands: each asks for its options
void RunAbsentTardyCheck();

namespace attendance {
void ReportByStudent(const AttendanceReportOptions&, const SchoolCalendar&);
void AbsentTardyCheck(const AbsentTardyOptions&, const SchoolCalendar&);
}  // namespace attendance
