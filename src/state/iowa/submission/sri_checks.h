#pragma once
// Window: what is looked for before the file for the Department of Education is made. The user decides whether to go
// on in spite of what is found.
#include "state/reported_students.h"

namespace iowa {
// A senior who is here, or has left as a graduate. The run has Rows::Enrollment.
bool isGraduating(const states::Student&);

enum class Period { DuringYear, EndOfYear };

// Of all reported students, whoever goes into the file. The run has Rows::General, Contacts and Enrollment.
bool passesChecks(const StudentRun&, const SchoolCalendar&, Period);
}  // namespace iowa
