#include "staff/teachers_rooms.h"

#include "session/course_table.h"
#include "session/student_index.h"

bool LoadAllTeachersAndRooms() {
  SqlErrorList e;
  const auto read = [&](AdminInfoRecord& building, int) {
    TeacherRoomTables tables;
    Rc rc = SqlLoadAll_SysInfo_Teachers(e, tables, false);
    if (SqlSucceeded(rc)) rc = SqlLoadAll_SysInfo_Rooms(e, tables, false);
    if (SqlSucceeded(rc)) static_cast<TeacherRoomTables&>(building) = tables;
    return rc;
  };
  return SqlSucceededOrTold(ReadOfOpenBuildings(read, true), e, "Error reading SYSINFO Teachers and Rooms data.");
}

bool LoadForReport() { return MemList_Follow() && LoadAllTeachersAndRooms(); }
bool LoadForCourseReport() { return LoadForReport() && LoadCourseData(); }

bool SaveTeachersAndRooms(const TeacherRoomTables& tables) {
  SqlErrorList e;
  AllOrNothing writing;
  Rc rc = SqlWriteAll_SysInfo_Teachers(e, tables);
  if (SqlSucceeded(rc)) rc = SqlWriteAll_SysInfo_Rooms(e, tables);
  if (SqlSucceeded(rc)) rc = writing.commit(e);
  if (!SqlSucceededOrTold(rc, e, "Error saving SYSINFO Teachers and Rooms data.")) return false;
  static_cast<TeacherRoomTables&>(*CurrentAdminInfo) = tables;
  return true;
}
