#pragma once
// For claims and imports, which need a small part of the year's lunch rows, but from all accounts.
#include <functional>
#include <map>

#include "sql/tables/Sql_StudentLunch.h"

// Rows that are not deleted, in no order. Only their owner, date, amount, type and status are read, and students'
// pricing groups. `row` must not use the connection.
struct LunchRowChoice {
  Seconds1904 from, to;  // both included
  IntRange types;
};
using LunchRowReader = std::function<void(const LunchRow&)>;
Rc SqlEachChosen_StudentLunchTrans(SqlErrorList&, const LunchRowChoice&, const LunchRowReader& row);
Rc SqlEachChosen_ContactLunchTrans(SqlErrorList&, const LunchRowChoice&, const LunchRowReader& row);

// Keeps only those students who have bought something since then that has another price now.
Rc SqlKeepOutdated_StudentLunchTrans(SqlErrorList&, std::vector<std::uint32_t>& students, std::span<const LunchPrice>,
                                     Seconds1904 since);

// Cents by StuRefNum. After a failure some may have been added: AllOrNothing undoes them.
Rc SqlAddToBalances_StudentLunch(SqlErrorList&, const std::map<std::uint32_t, std::int64_t>&);
