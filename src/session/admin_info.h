#pragma once
// The settings of the district and the open buildings, for the school year. Opening the database reads the general
// settings row and the cycle. Each feature reads the part that it needs into the same record.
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
extern AdminInfoRecord* CurrentAdminInfo;         // of the open building, or of the district at a district login
AdminInfoRecord* AdminInfoOfBuilding(int index);  // by index in BuildingTable; null: that building is not open

extern std::int16_t LastPeriodNumber;  // class periods run from 0 to this, which is at most 9
extern std::int16_t CycleDayCount;
extern std::string CycleDayLabels;  // one character for each of 12 days, blank after the last
void SetCycleDaySettings();         // sets these three from CurrentAdminInfo

void ClearAdminInfo();  // when no database is open

// These tell the user when they fail. The district's password and security switches apply in every building.
bool ReadAdminInfo(int index);
bool ReadAdminInfo_AllBuildings();
bool WriteAdminInfo(AdminInfoRecord&);  // of the open building

// Reads a part of every open building's settings, each from its own tables, until one fails. A district login also
// reads the district's. `index`: in BuildingTable.
Rc ReadOfOpenBuildings(const std::function<Rc(AdminInfoRecord&, int index)>& read, bool alwaysOfDistrict = false);

// Releases lock tables that ended programs left locked. The user sees who held what, and who still does.
bool ReleaseGlobalLocks();
