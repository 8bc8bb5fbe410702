#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/named_columns.h"

namespace {
struct Row {
  std::int16_t DayNumber = 0;
  std::int32_t TeacherNum = 0;
  std::int16_t Period = 0;
  char Value = 0;
};
constexpr auto columns =
    Numbered<Row>({COLUMN(DayNumber), COLUMN(TeacherNum, Sql::BigInt), COLUMN(Period), COLUMN(Value)});
const Table<Row> T{names::TeacherAttendanceCounts, columns, {1, 2, 3}};

struct LunchRow : TeacherLunchCountRec {
  std::int16_t DayNumber = 0;
  std::int32_t TeacherNum = 0;
};
constexpr auto lunchColumns = Numbered<LunchRow>({COLUMN(DayNumber), COLUMN(TeacherNum, Sql::BigInt),
                                                  COLUMN_AS("Count1", Counts[0]), COLUMN_AS("Count2", Counts[1]),
                                                  COLUMN_AS("Count3", Counts[2]), COLUMN_AS("Count4", Counts[3])});
const Table<LunchRow> Lunches{names::TeacherLunchCounts, lunchColumns, {1, 2}};

Cond of(std::int16_t day, std::int32_t teacher) { return T.eq(1, {.i = day}) && T.eq(2, {.i = teacher}); }
}  // namespace

Rc SqlFetchByDayNumber_TeacherAttendanceCounts(SqlErrorList& e, std::int16_t day, TeacherLunchCountsOfDay& teachers) {
  return T.each(e, {.where = T.eq(1, {.i = day})}, [&](const Row& r) {
    if (r.Period >= 0 && r.Period <= 9) teachers[r.TeacherNum].Periods[static_cast<std::size_t>(r.Period)] = r.Value;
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

Rc SqlFetchByDayNumber_TeacherLunchCounts(SqlErrorList& e, std::int16_t day, TeacherLunchCountsOfDay& teachers) {
  return Lunches.each(e, {.where = Lunches.eq(1, {.i = day})},
                      [&](const LunchRow& r) { teachers[r.TeacherNum].Counts = r.Counts; });
}

Rc SqlInsert_TeacherLunchCounts(SqlErrorList& e, std::int16_t day, std::int32_t teacher,
                                const TeacherLunchCountRec& record) {
  return Lunches.save(e, std::array{LunchRow{record, day, teacher}});
}
