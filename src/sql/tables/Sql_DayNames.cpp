#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/named_columns.h"

namespace {
struct Row {
  std::int16_t DayNumber = 0;
  Seconds1904 DayDate = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN(DayNumber), COLUMN(DayDate, Sql::Date)});
const Table<Row> T{names::DayNames, columns, {}};
}  // namespace

Rc SqlFetchAll_DayNames(SqlErrorList& e, DayNames& days) {
  days = {};
  return T.each(e, {}, [&](const Row& r) {
    if (r.DayNumber >= 1 && r.DayNumber <= SchoolDayCount) days[static_cast<std::size_t>(r.DayNumber - 1)] = r.DayDate;
  });
}

Rc SqlWriteAll_DayNames(SqlErrorList& e, const DayNames& days) {
  std::vector<Row> rows;
  for (const auto& date : days) rows.push_back({static_cast<std::int16_t>(rows.size() + 1), date.value_or(0)});
  return T.replace(e, {}, rows);
}
