#pragma once
// For runs that change the attendance of many students or days. The backup comes before the AllOrNothing.

void BackupAttendanceTable();        // tells the user when it fails; the run goes on without one
void BackupPeriodAttendanceTable();  // the same
// These wait for other users. Both tables are locked at once, so that nobody is held up meanwhile.
bool LockAttendanceAllStudents();  // with the periods
bool LockPeriodAttendanceAllDays();
