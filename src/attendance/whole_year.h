#pragma once
// For runs that change the attendance of many students or days. The backup comes first, for it ends a transaction; then
// LockAttendanceAllStudents, then the days: always in this order, so that two runs cannot wait for each other.

void BackupAttendanceTable();        // tells the user when it fails; the run goes on without one
void BackupPeriodAttendanceTable();  // the same
bool LockPeriodAttendanceAllDays();  // waits for other users; until the transaction ends
