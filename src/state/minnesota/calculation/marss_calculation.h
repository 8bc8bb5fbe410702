#pragma once
// What daily attendance says of a student's status lines: how the last one ends, days of membership, days attended.
#include <string>
#include <vector>

#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/Sql_Marss.h"

namespace marss {
// With the school data and special days of the student's building, which have been read. Answers with what the user
// should look into.
std::vector<std::string> calculateLines(std::vector<MarssStatusLine>&, const AttendanceRec&, int buildingIndex);
// The lines as they would end by now, each with its days as a member, also when the student was away in between. Where
// attendance doesn't say who was present, the days are those that somebody has typed.
std::vector<MarssStatusLine> linesByAttendance(std::vector<MarssStatusLine>, const AttendanceRec&, int buildingIndex);
}  // namespace marss
