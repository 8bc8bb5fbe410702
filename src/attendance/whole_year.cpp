#include "attendance/whole_year.h"

#include "sql/ensure.h"
#include "sql/locks.h"

static void backUp(const TableName& table) {
  SqlErrorList e;
  if (SqlSucceeded(SqlBackupTable(e, table.text()))) return;
  if (SqlStateToErrorCode(e) == 1)
    DisplaySqlError("Unable to backup the table because it is locked.", e, 1);
  else
    DisplaySqlError("Error creating backup.", e, 2);
}

void BackupAttendanceTable() { backUp(names::Attendance); }
void BackupPeriodAttendanceTable() { backUp(names::PeriodAttendance); }

bool LockPeriodAttendanceAllDays() {
  return SqlWaitForAllRows(names::PeriodAttendance, "Waiting to lock the Period Attendance for all days.",
                           "Error locking Period Attendance records.");
}
