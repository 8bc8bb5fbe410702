#pragma once
// For claims and imports, which need a small part of the year's lunch rows but from everybody's account.
#include <functional>
#include <map>

#include "sql/tables/Sql_StudentLunch.h"

// Rows that are not deleted, in no order. They have their owner, date, amount, type and status, a student's also the
// pricing group. `row` must not use the connection.
struct LunchRowChoice {
  Seconds1904 from, to;  // both included
  IntRange types;
};
using LunchRowReader = std::function<void(const LunchRow&)>;
Rc SqlEachChosen_StudentLunchTrans(SqlErrorList&, const LunchRowChoice&, const LunchRowReader& row);
Rc SqlEachChosen_ContactLunchTrans(SqlErrorList&, const LunchRowChoice&, const LunchRowReader& row);

// Of these students remain those who have bought something since then that has another price now.
Rc SqlKeepOutdated_StudentLunchTrans(SqlErrorList&, std::vector<std::uint32_t>& students, std::span<const LunchPrice>,
                                     Seconds1904 since);

// Cents by StuRefNum. After a failure some may have been added: AllOrNothing undoes them.
Rc SqlAddToBalances_StudentLunch(SqlErrorList&, const std::map<std::uint32_t, std::int64_t>&);
