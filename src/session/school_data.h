#pragma once
// What the state asks of each grade of a building: days in session, length of the day, school number. The record is
// CurrentAdminInfo->SchoolData; at a district login those of the buildings are read as well.
#include <string_view>

#include "session/admin_info.h"

// These tell the user when they fail.
bool ReadSysInfoSchoolData();
bool SaveSysInfoSchoolData();  // after a failure the tables are as before, and the record still holds the changes

// Whether every open building has its last school day. If not, the user is sent to this menu.
bool EndOfYearDaysSet(std::string_view menu = "EDIT->EDIT SCHOOL DATA");
