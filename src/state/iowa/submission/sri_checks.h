#pragma once
// Window: the checks before the file for the Department of Education is made. The user decides whether to go on despite
// the findings.
#include "state/reported_students.h"

namespace iowa {
// A senior who is here, or left as a graduate. The run needs Rows::Enrollment.
bool isGraduating(const states::Student&);

enum class Period { DuringYear, EndOfYear };

// Checks all reported students, even those left out of the file. Needs Rows::General, Contacts and Enrollment.
bool passesChecks(const StudentRun&, const SchoolCalendar&, Period);
}  // namespace iowa
