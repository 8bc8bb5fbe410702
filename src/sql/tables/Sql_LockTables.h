#pragma once
// The lock tables: one row each, which says who is editing what the table stands for. See sql/locks.h.
#include <cstdint>

#include "platform/dates.h"
#include "platform/text.h"
#include "sql/names.h"

struct LockTableRow {
  std::int16_t IsLocked = 0;
  FixedText<20> Application;
  FixedText<32> User;
  FixedText<30> IpAddress;
  Seconds1904 DateTime = 0;
};
Rc SqlCreateTable_LockTables(SqlErrorList&, const TableName&);                              // with its row, unlocked
Rc SqlFetch_LockTables(SqlErrorList&, const TableName&, LockTableRow&, bool lock = false);  // 100: it has no row
Rc SqlUpdate_LockTables(SqlErrorList&, const TableName&, const LockTableRow&);              // with the server's time
