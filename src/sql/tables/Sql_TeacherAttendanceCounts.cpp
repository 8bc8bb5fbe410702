#include "sql/table.h"
#include "sql/tables/Sql_Attendance.h"

namespace {
struct Row {
  std::int16_t day = 0;
  std::int32_t teacher = 0;
  std::int16_t period = 0;
  char value = 0;
};
constexpr Column<Row> columns[] = {
    col<&Row::day, Row>(1, "DayNumber", Sql::SmallInt),
    col<&Row::teacher, Row>(2, "TeacherNum", Sql::BigInt),
    col<&Row::period, Row>(3, "Period", Sql::SmallInt),
    col<&Row::value, Row>(4, "Value", Sql::Char),
};
const Table<Row> T{names::TeacherAttendanceCounts, columns, {1, 2, 3}};

Cond of(std::int16_t day, std::int32_t teacher) { return T.eq(1, {.i = day}) && T.eq(2, {.i = teacher}); }
}  // namespace

Rc SqlFetchByDayNumberAndTeacherNum_TeacherAttendanceCounts(SqlErrorList& e, std::int16_t day, std::int32_t teacher,
                                                            TeacherLunchCountRec& record, std::int16_t lock) {
  return T.each(e, {.where = of(day, teacher), .lock = lock}, [&](const Row& r) {
    if (r.period >= 0 && r.period <= 9) record.Periods[static_cast<std::size_t>(r.period)] = r.value;
  });
}

Rc SqlInsert_TeacherAttendanceCounts(SqlErrorList& e, std::int16_t day, std::int32_t teacher,
                                     const TeacherLunchCountRec& record) {
  std::vector<Row> rows;
  for (std::int16_t period = 0; period <= 9; ++period) {
    const char value = record.Periods[static_cast<std::size_t>(period)];
    if (period < 9 || value) rows.push_back({day, teacher, period, value});  // readers of this table expect nine rows
  }
  return T.replace(e, of(day, teacher), rows);
}
