#pragma once
// Where students go in their free periods: each grade has a room for every part of the year, day and period.
#include <map>

#include "scheduling/occupancy.h"
#include "sql/tables/Sql_SysInfo_Grades.h"

// False: the user has been told.
bool ReadStudyData();                       // into CurrentAdminInfo
bool WriteStudyData(const StudyHallGrid&);  // all of it or nothing

namespace scheduling {
TermType studyTermFamily();  // Qtr1 or Tri1, as the workstation sorts schedules
// By room, the days on which a student is free in this period for some of the term, a bit for each.
std::map<int, std::uint16_t> studyDaysByRoom(const Occupancy&, int grade, TermType quarterOrTrimester, int period);
std::string studyRoomName(int room);

// The free periods within the chosen term, by quarter or trimester as the workstation sorts schedules.
std::vector<SchedulePrintLine> studyLines(const StuSchedGradesRec&, int grade, TermType chosen);
}  // namespace scheduling
