#pragma once
// The settings of the district and of the buildings that are open, for the school year. Opening the database reads the
// row of general settings and the cycle; each room reads the part that it needs into the same record.
#include <functional>

#include "session/session.h"
#include "sql/tables/Sql_SysInfo.h"
#include "sql/tables/Sql_SysInfo_Grades.h"

struct AdminInfoRecord : AdminInfoRow, DaysCycle, TeacherRoomTables, ReasonsAndCutoffs, LunchCounts {
  bool IsRestricted = false;  // teachers may submit attendance for the current date only
  ::SpecialDaysGrid SpecialDaysGrid{};
  GradeValueTable GradeValues{};
  StudentCommentTexts StudentComments{};
  ::ReportCardFormatOptions ReportCardFormatOptions{};
  ::ReportCardHeaderSeries ReportCardHeaderSeries{};
  ::StudyHallGrid StudyHallGrid{};
  SchoolDataRecord SchoolData{};
};
extern AdminInfoRecord* CurrentAdminInfo;         // the open building's; at a district login the district's
AdminInfoRecord* AdminInfoOfBuilding(int index);  // by place in BuildingTable; null: that building is not open

extern std::int16_t LastPeriodNumber;  // class periods run from 0 to it, at most to 9
extern std::int16_t CycleDayCount;
extern std::string CycleDayLabels;  // one character for each of 12 days, blank behind the last
void SetCycleDaySettings();         // these three, from CurrentAdminInfo

void ClearAdminInfo();  // no database is open

// These tell the user when they fail. The district's password and security switches hold in every building.
bool ReadAdminInfo(int index);
bool ReadAdminInfo_AllBuildings();
bool WriteAdminInfo(AdminInfoRecord&);  // of the open building

// Reads a part of the settings of every open building, each from its own tables, until one fails; at a district login
// also the district's. `index`: place in BuildingTable.
Rc ReadOfOpenBuildings(const std::function<Rc(AdminInfoRecord&, int index)>& read, bool alwaysOfDistrict = false);

// The lock tables of programs that have ended without releasing them. The user sees who held and who holds what.
bool ReleaseGlobalLocks();
