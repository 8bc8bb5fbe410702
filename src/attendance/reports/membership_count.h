#pragma once
// Window: how many students were enrolled on each school day, by grade and sex.
#include "attendance/reports/report_options.h"

void RunMembershipCount();

namespace attendance {
void MembershipCountReport(const AttendanceReportOptions&, const SchoolCalendar&);
}
