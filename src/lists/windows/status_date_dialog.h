#pragma once
// Window: the date on which a report looks at the students' status.
#include <string>

// Asks on which day of the school year students' enrollment history counts. The text, "03/15/18", changes with OK
// alone.
bool EnrollmentHistoryStatusDateDialog(std::string& date);
