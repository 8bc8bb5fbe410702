#pragma once
// Parts of the students' lunch rows, for reports that don't need the whole year's.
#include "sql/tables/Sql_StudentLunch.h"

Rc SqlFetchByDate_StudentLunchTrans(SqlErrorList&, std::vector<LunchRow>&, Seconds1904 first, Seconds1904 last);

struct LunchPurchases {  // of one student, without the deleted ones
  std::int64_t count = 0;
  std::int64_t spent = 0;  // cents
  Seconds1904 earliest = 0;
};
Rc SqlSumPurchases_StudentLunchTrans(SqlErrorList&, std::unordered_map<std::uint32_t, LunchPurchases>& byStuRefNum);
