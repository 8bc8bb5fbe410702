#pragma once
// For runs that change the attendance of many students or days. Make the backup before the AllOrNothing.

void BackupAttendanceTable();        // tells the user when it fails; the run goes on without one
void BackupPeriodAttendanceTable();  // the same
// These wait for other users. Both tables are locked together, so that nobody is held up in between.
bool LockAttendanceAllStudents();  // with the periods
bool LockPeriodAttendanceAllDays();
