#pragma once
// Keeps other users away from data that is being changed. Row locks last until the transaction ends. A lock table keeps
// its lock until it is released, even if the holder's program has ended.
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "sql/connection.h"
#include "sql/named_lock.h"
#include "sql/names.h"

// Lock rows inside an AllOrNothing, whose end releases them.

// The outcome of a read that may ask for a row lock.
enum class Access { Locked, ReadOnly, Failed };
// `fetch` reads the rows, with a lock if told to. ReadOnly: no lock was asked for, or another user has it.
Access ReadRows(SqlErrorList&, bool lock, const std::function<Rc(bool lock)>& fetch);
bool AskToReplaceOthersChanges(const std::string& what);

// Repeats the attempt until it succeeds, sets `stop`, or the user cancels. After two silent seconds a dialog shows the
// message. An attempt that stops tells the user why.
bool LockWait_Run(const std::function<bool(bool& stop)>& attempt, std::string_view message);

// While this exists, locking a row that another user holds fails right away, not after some seconds.
class NoLockWait {
 public:
  NoLockWait();
  ~NoLockWait();
  NoLockWait(const NoLockWait&) = delete;
  NoLockWait& operator=(const NoLockWait&) = delete;

 private:
  int before_;
};

// Locks rows on the default connection. If another user holds a row, this fails with SqlCode::Held. A failed attempt
// releases what it got, unless other rows were locked before.
using RowLock = std::function<Rc(SqlErrorList&)>;  // runs a statement that locks rows
Rc SqlLockRows(SqlErrorList&, const RowLock&);
Rc SqlLockAllRows(SqlErrorList&, const TableName&);
// The same, but waits while another user holds some of the rows. False: the user canceled, or was shown `error`.
bool SqlWaitForRows(const RowLock&, std::string_view message, std::string_view error);
bool SqlWaitForAllRows(const TableName&, std::string_view message, std::string_view error);
Rc SqlLockRowByKey(SqlErrorList&, const TableName&, std::string_view key, std::int64_t value);

// The names of lock tables begin with Lock_.
void Locks_SetHolder(std::int32_t building, int year,
                     std::string_view user);             // at login; building 0: the whole district
bool LockTable(const TableName&, bool tellUser = true);  // before an AllOrNothing

// For administrators: who holds a lock table, and since when. `isConnected`: the program that took it still runs.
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
  const std::string table_;  // its name when it was locked
  std::optional<NamedLock> isConnected_;
  std::optional<TableLockHolder> holder_;
};

Rc SqlFindHolder_LockTables(SqlErrorList&, const TableName&, std::optional<TableLockHolder>&);
Rc SqlRelease_LockTables(SqlErrorList&, const TableName&,
                         const TableLockHolder&);  // unless somebody else has it by now
std::string LockTable_Subject(const TableName&);   // "the transcripts"

// Reads a lock table's own value, for locks of several kinds. Tells the user if that fails.
Rc SqlGetValue_LOCK_TABLES(SqlErrorList&, std::int16_t& value, const TableName&, bool lock = false);
Rc SqlSetLockValue_LockTables(SqlErrorList&, std::int16_t value, const TableName&);
