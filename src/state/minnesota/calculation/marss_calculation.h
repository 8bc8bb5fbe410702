#pragma once
// What daily attendance says about a student's status lines: how the last one ends, days of membership, days attended.
#include <string>
#include <vector>

#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/Sql_Marss.h"

namespace marss {
// Uses the school data and special days of the student's building; read them first. Returns what the user should look
// into.
std::vector<std::string> calculateLines(std::vector<MarssStatusLine>&, const AttendanceRec&, int buildingIndex);
// Returns the lines as they would end now, each with its days as a member, even if the student was away in between.
// Where attendance doesn't say who was present, days that were typed stay.
std::vector<MarssStatusLine> linesByAttendance(std::vector<MarssStatusLine>, const AttendanceRec&, int buildingIndex);
}  // namespace marss
