#pragma once
// Window: Calculate Attendance: the status lines of all students, and a log of those who need attention.
#include <optional>
#include <string>
#include <vector>

void CalcAttendanceMembershipDialog();

namespace marss {
// Stores the lines of all students or of none. Returns the log. None: the user has been told.
std::optional<std::vector<std::string>> calculateAllStudents();
}  // namespace marss
