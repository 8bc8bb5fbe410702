#pragma once
// The teachers and rooms of each building, numbered 0 to 99: sections, advisors and files know them by number only.
// They stand in the AdminInfoRecord of their building.
#include "session/admin_info.h"

// Of the district and of every open building. False: the user has been told, and what could not be read is as it was.
bool LoadAllTeachersAndRooms();
// For a report, when the user has chosen what it shows: the students, teachers and rooms as others have left them
// meanwhile. False: the user has been told.
bool LoadForReport();
bool LoadForCourseReport();  // and the courses
// Those of the open building, in the tables and in CurrentAdminInfo. False: told, and both are as they were.
bool SaveTeachersAndRooms(const TeacherRoomTables&);
