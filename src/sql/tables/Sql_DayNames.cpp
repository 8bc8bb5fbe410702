#include "sql/table.h"
#include "sql/tables/Sql_Attendance.h"

namespace {
struct Row {
  std::int16_t day = 0;
  Seconds1904 date = 0;
};
constexpr Column<Row> columns[] = {
    col<&Row::day, Row>(1, "DayNumber", Sql::SmallInt),
    dateCol<&Row::date, Row>(2, "DayDate"),
};
const Table<Row> T{names::DayNames, columns, {}};
}  // namespace

Rc SqlFetchAll_DayNames(SqlErrorList& e, DayNames& days) {
  days = {};
  return T.each(e, {}, [&](const Row& r) {
    if (r.day >= 1 && r.day <= SchoolDayCount) days[static_cast<std::size_t>(r.day - 1)] = r.date;
  });
}

Rc SqlWriteAll_DayNames(SqlErrorList& e, const DayNames& days) {
  std::vector<Row> rows;
  for (const auto& date : days) rows.push_back({static_cast<std::int16_t>(rows.size() + 1), date.value_or(0)});
  Rc rc = SqlStartTransaction(e);
  // Locked first, so that of two writers the second waits before it deletes anything.
  if (SqlSucceeded(rc)) rc = T.each(e, {.lock = 1, .only = {1}}, [](const Row&) {});
  if (SqlSucceeded(rc)) rc = T.replace(e, {}, rows);
  if (SqlSucceeded(rc)) rc = SqlCommit(e);
  SqlErrorList ignored;
  if (!SqlSucceeded(rc)) SqlRollback(ignored);
  return rc;
}
