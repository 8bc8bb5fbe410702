#pragma once
// Who has locked which tables, as the server's own programs record it.
#include <vector>

#include "platform/dates.h"
#include "platform/text.h"
#include "sql/errors.h"

struct LockStatusRow {
  FixedText<20> Application;
  FixedText<32> QelUser;
  FixedText<30> IpAddress;
  Seconds1904 DateTime = 0;
  FixedText<20> Action;
  FixedText<100> TableName;
};
// One row for each application, user, address and table.
Rc SqlFetchAll_LockStatus(SqlErrorList&, std::vector<LockStatusRow>&);
