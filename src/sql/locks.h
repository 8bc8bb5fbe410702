#pragma once
// Keeping other users away from what is being changed. Row locks last until the transaction ends; a lock table keeps
// its lock until it is released, even when the program of its holder has ended.
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "sql/connection.h"
#include "sql/named_lock.h"
#include "sql/names.h"

// All of this belongs into an AllOrNothing, whose end releases the rows.

// What a read that asked for a row lock came to.
enum class Access { Locked, ReadOnly, Failed };
// `fetch` reads the rows, with a lock when it is told so. ReadOnly: no lock was asked for, or another user has it.
Access ReadRows(SqlErrorList&, bool lock, const std::function<Rc(bool lock)>& fetch);
bool AskToReplaceOthersChanges(const std::string& what);

// Repeats the attempt until it succeeds or sets `stop`: two seconds silently, then while a dialog shows the message,
// until the user cancels. An attempt tells why it stops.
bool LockWait_Run(const std::function<bool(bool& stop)>& attempt, std::string_view message);

// For as long as it lives, a row that another user holds is refused at once, not after some seconds.
class NoLockWait {
 public:
  NoLockWait();
  ~NoLockWait();
  NoLockWait(const NoLockWait&) = delete;
  NoLockWait& operator=(const NoLockWait&) = delete;

 private:
  int before_;
};

// Row locks on the default connection. While another user holds a row, the result fails with code 1. A failed attempt
// keeps nothing of what it has got, unless others were locked before.
using RowLock = std::function<Rc(SqlErrorList&)>;  // runs a statement that locks rows
Rc SqlLockRows(SqlErrorList&, const RowLock&);
Rc SqlLockAllRows(SqlErrorList&, const TableName&);
// The same, waiting while another user holds some of the rows. False: the user cancelled, or is told `error`.
bool SqlWaitForRows(const RowLock&, std::string_view message, std::string_view error);
bool SqlWaitForAllRows(const TableName&, std::string_view message, std::string_view error);
Rc SqlLockRowByKey(SqlErrorList&, const TableName&, std::string_view key, std::int64_t value);

// The names of lock tables begin with Lock_.
void Locks_SetHolder(std::int32_t building, int year,
                     std::string_view user);             // at login; building 0: the whole district
bool LockTable(const TableName&, bool tellUser = true);  // before an AllOrNothing

// For administrators: who holds a lock table, since when. `isConnected`: the program that took it is at work.
struct TableLockHolder {
  std::string user, computer;
  Seconds1904 since = 0;
  bool isConnected = false;
};

// For commands. Takes the lock, or tells the user who has it. Lock first, then read.
class TableLock {
 public:
  explicit TableLock(const TableName&);
  ~TableLock();
  TableLock(const TableLock&) = delete;
  TableLock& operator=(const TableLock&) = delete;
  bool held() const { return isConnected_.has_value(); }

 private:
  const std::string table_;  // of the year that is open now
  std::optional<NamedLock> isConnected_;
  std::optional<TableLockHolder> holder_;
};

Rc SqlFindHolder_LockTables(SqlErrorList&, const TableName&, std::optional<TableLockHolder>&);
Rc SqlRelease_LockTables(SqlErrorList&, const TableName&,
                         const TableLockHolder&);  // unless somebody else has it by now
std::string LockTable_Subject(const TableName&);   // "the transcripts"

// The value of a lock table itself, for locks of several kinds. A failure to read it is told.
Rc SqlGetValue_LOCK_TABLES(SqlErrorList&, std::int16_t& value, const TableName&, bool lock = false);
Rc SqlSetLockValue_LockTables(SqlErrorList&, std::int16_t value, const TableName&);
