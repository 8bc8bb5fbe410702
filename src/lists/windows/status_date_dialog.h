#pragma once
// Window: the date for which a report shows the students' status.
#include <string>

// Asks for the day of the school year whose enrollment status counts. The text, "03/15/18", changes only with OK.
bool EnrollmentHistoryStatusDateDialog(std::string& date);
