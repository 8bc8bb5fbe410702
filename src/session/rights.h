#pragma once
// What the user may see and change. Check it where data is read or written, not only where a menu is grayed.
#include <cstdint>

#include "sql/tables/Sql_Privileges.h"

enum class Right : std::uint8_t {
  None,  // always allowed
  Attendance,
  Schedules,
  Grades,
  PeriodAttendance,
  Health,
  Discipline,
  StateReporting,
  StudentGeneralData,
  Lunch,
  Activities,
  Passwords,
  Sensitive,
  StandardsAndBenchmarks
};
bool MayRead(Right);
bool MayChange(Right);
bool MayShowPasswords();  // those of students, contacts and teachers
bool MayChangePasswords();
void Alert_ReadOnlyRights();

extern PrivilegeSet SessionPrivileges;  // the user's, in the open building; no rights at all until somebody logs in
extern bool StateDataWritableFlag;      // the user may change what goes to the state
extern bool ModuleEditAllowed;  // set by the module that opens, from its right; cleared when its tables are missing
