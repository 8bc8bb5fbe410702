#pragma once
// Window: the teachers and rooms on paper and in text files.
#include "sql/tables/Sql_SysInfo.h"

// Exports the open building's, as "Teacher List" and "Room List". False: canceled, or the user knows why not.
bool ExportTeachersAndRoomsFiles();

namespace staff {
// Passwords only for users who may see them.
void PrintNamesAndRooms(const TeacherRoomTables&);
void PrintPasswords(const TeacherRoomTables&);
void PrintDemographicData(const TeacherRoomTables&);
}  // namespace staff
