// Lock tables: who edits what all may see but only one may change.
#include "platform/alerts.h"
#include "sql/locks.h"
#include "sql/tables/Sql_LockTables.h"

namespace {
LockTableRow holder;

void tellUnreadable(const SqlErrorList& e, const TableName& table) {
  const char* name = table.text().c_str();
  switch (SqlStateToErrorCode(e)) {
    case SqlCode::Held: return WarningBox(Fmt("Someone has %s locked.", name));
    case SqlCode::NoSuchTable: return WarningBox(Fmt("%s doesn't exist.", name));
    default: DisplaySqlError(Fmt("An error occured reading the lock value from %s.", name), e);
  }
}

void ShowTableLockHolder(const LockTableRow& row, const TableName& table, std::string_view fallback) {
  if (row.User.empty()) return WarningBox(fallback);
  const DateTimeFields t = Date_SecondsToRecord(row.DateTime);
  WarningBox(Fmt("This data is locked.\r\rUser %s on IP %s locked %s at %d:%02d on %d/%d/%d.", row.User.c_str(),
                 row.IpAddress.c_str(), table.text().c_str(), t.hour, t.minute, t.month, t.day, t.year));
}
}  // namespace

void Locks_SetHolder(std::int32_t building, int year, std::string_view user) {
  // The online programs on this database say ONLINE.
  holder.Application = Fmt("%03d %04d %s", building, year, "OFFICE");
  holder.User = user;
  holder.IpAddress = GetLocalIpAddress().value_or("??");
}

Rc SqlGetValue_LOCK_TABLES(SqlErrorList& e, std::int16_t& value, const TableName& table, bool lock) {
  LockTableRow row;
  const Rc rc = SqlFetch_LockTables(e, table, row, lock);
  if (SqlSucceeded(rc))
    value = row.IsLocked;
  else
    tellUnreadable(e, table);
  return rc;
}

Rc SqlSetLockValue_LockTables(SqlErrorList& e, std::int16_t value, const TableName& table) {
  holder.IsLocked = value;
  return SqlUpdate_LockTables(e, table, holder);
}

namespace {
// Why the row that was read, or could not be read, did not let the lock change.
void tellRefused(const TableName& table, const LockTableRow& row, Rc rc, const SqlErrorList& e,
                 std::string_view fallback) {
  if (SqlSucceeded(rc)) return ShowTableLockHolder(row, table, fallback);
  if (SqlIsNoData(rc)) {
    WarningBox(Fmt("An error occured reading the lock value from %s.", table.text().c_str()));
    return WarningBox(Fmt("The Table %s may be missing data.", table.text().c_str()));
  }
  SqlErrorList ignored;
  LockTableRow now;
  const bool busy = SqlStateToErrorCode(e) == SqlCode::Held;
  if (busy && SqlSucceeded(SqlFetch_LockTables(ignored, table, now)) && now.IsLocked)
    ShowTableLockHolder(now, table, fallback);
  else
    tellUnreadable(e, table);
}
}  // namespace

bool LockTable(const TableName& table, bool tellUser) {
  SqlErrorList e;
  LockTableRow row;
  Rc rc = SqlDefaultConnection.mayEndTransaction(e);
  if (SqlSucceeded(rc)) rc = SqlStartTransaction(e);
  if (SqlSucceeded(rc)) rc = SqlFetch_LockTables(e, table, row, true);
  const bool isFree = SqlSucceeded(rc) && row.IsLocked == 0;
  if (isFree) rc = SqlSetLockValue_LockTables(e, 1, table);
  if (isFree && SqlSucceeded(rc)) rc = SqlCommit(e);
  if (isFree && SqlSucceeded(rc)) return true;
  SqlErrorList ignored;
  SqlRollback(ignored);
  if (SqlIsNoData(rc)) SqlCreateTable_LockTables(ignored, table);  // the next attempt finds the row
  if (tellUser)
    tellRefused(table, row, rc, e,
                Fmt("Unable to lock table %s. Someone else may have it locked.", table.text().c_str()));
  return false;
}

bool UnlockTable(const TableName& table, bool tellUser) {
  SqlErrorList e;
  if (SqlDefaultConnection.workLost) SqlRollback(e);  // the lock is not part of what was lost
  LockTableRow row;
  Rc rc = SqlFetch_LockTables(e, table, row, true);
  const bool held = SqlSucceeded(rc) && row.IsLocked == 1;
  if (held) rc = SqlSetLockValue_LockTables(e, 0, table);
  if (held && SqlSucceeded(rc)) return true;
  if (tellUser)
    tellRefused(table, {}, rc, e, Fmt("A problem occurred trying to unlock table %s.", table.text().c_str()));
  return false;
}

bool CheckTableLock(const TableName& table) {
  SqlErrorList e;
  std::int16_t value = 0;
  Rc rc = SqlGetValue_LOCK_TABLES(e, value, table);
  if (SqlSucceeded(rc) && value != 1) return true;
  if (SqlSucceeded(rc)) {
    rc = SqlSetLockValue_LockTables(e, 0, table);
    if (SqlSucceeded(rc)) return true;
    tellUnreadable(e, table);
    return SqlStateToErrorCode(e) == SqlCode::Held;
  }
  return SqlStateToErrorCode(e) == SqlCode::NoSuchTable;  // a table that does not exist is not locked
}
