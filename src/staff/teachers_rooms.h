#pragma once
// The teachers and rooms of each building, numbered 0 to 99: sections, advisors and files refer to them only by number.
// They are in their building's AdminInfoRecord.
#include "session/admin_info.h"

// For the district and every open building. False: the user has been told, and what could not be read is unchanged.
bool LoadAllTeachersAndRooms();
// Loads the latest students, teachers and rooms for a report. Call after the user has chosen what it shows. False: the
// user has been told.
bool LoadForReport();
bool LoadForCourseReport();  // also the courses
// Saves the open building's, in the tables and in CurrentAdminInfo. False: the user knows, and both are unchanged.
bool SaveTeachersAndRooms(const TeacherRoomTables&);
