#pragma once
// What the state asks about each grade of a building: days in session, length of the day, school number. The record is
// CurrentAdminInfo->SchoolData. At a district login, the buildings' records are read as well.
#include <string_view>

#include "session/admin_info.h"

// These tell the user when they fail.
bool ReadSysInfoSchoolData();
bool SaveSysInfoSchoolData();  // after a failure the tables are as before, and the record still holds the changes

// Whether every open building has its last school day. If not, the user is told to set it in this menu.
bool EndOfYearDaysSet(std::string_view menu = "EDIT->EDIT SCHOOL DATA");
