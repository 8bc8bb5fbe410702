#include "attendance/whole_year.h"

#include "sql/ensure.h"
#include "sql/lock_holder.h"

static void backUp(const TableName& table, const char* what) {
  SqlErrorList e;
  if (SqlSucceeded(SqlBackupTable(e, table.text()))) return;
  TellHeldOrFailed(e, "Unable to backup the table because it is locked.", {table, AllRecords, what},
                   "Error creating backup.");
}

void BackupAttendanceTable() { backUp(names::Attendance, "the attendance"); }
void BackupPeriodAttendanceTable() { backUp(names::PeriodAttendance, "the period attendance"); }

bool LockAttendanceAllStudents() {
  const RowLock both = [](SqlErrorList& e) {
    const Rc rc = SqlLockAllRows(e, names::Attendance);
    return SqlSucceeded(rc) ? SqlLockAllRows(e, names::PeriodAttendance) : rc;
  };
  return SqlWaitForStudents(names::Attendance, "", both, "Waiting to lock the Attendance for all students.",
                            "Error locking Attendance record.");
}

bool LockPeriodAttendanceAllDays() {
  return SqlWaitForAllRows(names::PeriodAttendance, "Waiting to lock the Period Attendance for all days.",
                           "Error locking Period Attendance records.");
}
