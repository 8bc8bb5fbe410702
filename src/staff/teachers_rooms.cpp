#include "staff/teachers_rooms.h"

bool LoadAllTeachersAndRooms(bool lock) {
  SqlErrorList e;
  std::string table;
  const auto read = [&](AdminInfoRecord& building, int) {
    TeacherRoomTables tables;
    table = "Teachers";
    Rc rc = SqlLoadAll_SysInfo_Teachers(e, tables, lock);
    if (!SqlSucceeded(rc)) return rc;
    table = "Rooms";
    rc = SqlLoadAll_SysInfo_Rooms(e, tables, lock);
    if (SqlSucceeded(rc)) static_cast<TeacherRoomTables&>(building) = tables;
    return rc;
  };
  if (SqlSucceeded(ReadOfOpenBuildings(read, true))) return true;
  if (SqlStateToErrorCode(e) == SqlCode::Held)
    DisplaySqlError("Someone else is editing " + table + ". Please try again later.", e, SqlTextAlone);
  else
    DisplaySqlError("Error reading SYSINFO Teachers and Rooms data.", e);
  return false;
}

bool SaveTeachersAndRooms(const TeacherRoomTables& tables) {
  SqlErrorList e;
  const auto write = [&] {
    AllOrNothing writing;
    Rc rc = SqlWriteAll_SysInfo_Teachers(e, tables);
    if (SqlSucceeded(rc)) rc = SqlWriteAll_SysInfo_Rooms(e, tables);
    return SqlSucceeded(rc) ? writing.commit(e) : rc;
  };
  if (!SqlSucceeded(write())) {
    DisplaySqlError("Error saving SYSINFO Teachers and Rooms data.", e);
    return false;
  }
  static_cast<TeacherRoomTables&>(*CurrentAdminInfo) = tables;
  return true;
}
