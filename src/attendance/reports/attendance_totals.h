#pragma once
// Window: average daily attendance and membership, by grade, building and sex.
#include "attendance/reports/report_options.h"

void RunAttendanceTotals();

namespace attendance {
void AttendanceTotalsReport(const AttendanceReportOptions&, const SchoolCalendar&);
}
