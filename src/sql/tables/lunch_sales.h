#pragma once
// The lunch rows of all students, as reports read them.
#include "sql/tables/Sql_StudentLunch.h"

// Row by row: a large district's year has a million. `last` 0: all dates.
Rc SqlFetchByDate_StudentLunchTrans(SqlErrorList&, Seconds1904 first, Seconds1904 last,
                                    const std::function<void(const LunchRow&)>&);

struct LunchPurchases {  // of one student, without the deleted ones
  std::int64_t count = 0;
  std::int64_t spent = 0;  // cents
  Seconds1904 earliest = 0;
};
Rc SqlSumPurchases_StudentLunchTrans(SqlErrorList&, std::unordered_map<std::uint32_t, LunchPurchases>& byStuRefNum);
