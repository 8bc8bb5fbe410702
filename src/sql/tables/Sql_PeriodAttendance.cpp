#include <algorithm>

#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/attendance_days.h"
#include "sql/tables/named_columns.h"

namespace {
using Row = MarkedDayRow;
// clang-format off
constexpr auto columns = Numbered<Row>({
    COLUMN(DayNum), COLUMN(StuRefNum, Sql::BigInt),
    COLUMN_AS("Per01Attend", Attend[0]), COLUMN_AS("Per01Reason", Reason[0]),
    COLUMN_AS("Per02Attend", Attend[1]), COLUMN_AS("Per02Reason", Reason[1]),
    COLUMN_AS("Per03Attend", Attend[2]), COLUMN_AS("Per03Reason", Reason[2]),
    COLUMN_AS("Per04Attend", Attend[3]), COLUMN_AS("Per04Reason", Reason[3]),
    COLUMN_AS("Per05Attend", Attend[4]), COLUMN_AS("Per05Reason", Reason[4]),
    COLUMN_AS("Per06Attend", Attend[5]), COLUMN_AS("Per06Reason", Reason[5]),
    COLUMN_AS("Per07Attend", Attend[6]), COLUMN_AS("Per07Reason", Reason[6]),
    COLUMN_AS("Per08Attend", Attend[7]), COLUMN_AS("Per08Reason", Reason[7]),
    COLUMN_AS("Per09Attend", Attend[8]), COLUMN_AS("Per09Reason", Reason[8]),
    COLUMN_AS("Per10Attend", Attend[9]), COLUMN_AS("Per10Reason", Reason[9]),
    AddedLater{COLUMN(DayCode)}
});
// clang-format on
const Table<Row> T{names::PeriodAttendance, columns, {1, 2}};

Cond isDay(std::int16_t day) { return T.eq(1, {.i = day}); }

Row asStored(Row r, std::int16_t day) {
  r.DayNum = day;
  for (std::size_t k = 0; k < r.Attend.size(); ++k)
    if (r.Attend[k] == 0) r.Reason[k] = 0;
  return r;
}
}  // namespace

Rc SqlFetchAll_PeriodAttendance(SqlErrorList& e, std::vector<Row>& rows) {
  const Cond schoolDay = T.ge(1, {.i = 1}) && T.le(1, {.i = SchoolDayCount});
  return T.all(e, {.where = schoolDay && T.ne(2, {.i = 0}), .order = "DayNum,StuRefNum"}, rows);
}

Rc SqlFetchCodesOfMarkedDays(SqlErrorList& e, std::vector<AttendanceDayRow>& days) {
  const std::string text = "SELECT d.StuRefNum,d.DayNumber,d.AttendanceValue FROM " + SqlName(T.name()) + " p JOIN " +
                           SqlName(names::Attendance) +
                           " d ON d.StuRefNum=p.StuRefNum AND d.DayNumber=p.DayNum ORDER BY 1,2";
  days.clear();
  return T.connection().rows(e, text, {}, [&](std::span<const Value> row) {
    days.push_back({static_cast<std::uint32_t>(row[0].i), static_cast<std::int16_t>(row[1].i),
                    static_cast<std::uint8_t>(row[2].i)});
  });
}

Rc SqlFetchByDayNum_PeriodAttendance(SqlErrorList& e, std::vector<Row>& rows, std::int16_t dayNum, std::int16_t lock) {
  Rc rc = T.all(e, {.where = isDay(dayNum), .order = "StuRefNum", .lock = lock}, rows);
  if (SqlSucceeded(rc) && lock == 1 && rows.empty()) rc = T.insert(e, Row{{.DayNum = dayNum}});
  std::erase_if(rows, [](const Row& r) { return r.StuRefNum == 0; });
  return rc;
}

Rc SqlFetchAll_PeriodAttendance(SqlErrorList& e, std::vector<PeriodAttendanceRow>& rows) {
  std::vector<Row> read;
  const Rc rc = SqlFetchAll_PeriodAttendance(e, read);
  rows.assign(read.begin(), read.end());
  return rc;
}

Rc SqlFetchByDayNum_PeriodAttendance(SqlErrorList& e, std::vector<PeriodAttendanceRow>& rows, std::int16_t dayNum,
                                     std::int16_t lock) {
  std::vector<Row> read;
  const Rc rc = SqlFetchByDayNum_PeriodAttendance(e, read, dayNum, lock);
  rows.assign(read.begin(), read.end());
  return rc;
}

Rc SqlWriteDay_PeriodAttendance(SqlErrorList& e, std::int16_t dayIndex, std::span<const PeriodAttendanceRow> rows) {
  const auto day = static_cast<std::int16_t>(dayIndex + 1);
  std::vector<Row> stored;
  for (const PeriodAttendanceRow& r : rows)
    if (r.StuRefNum) stored.push_back(asStored({r}, day));
  if (stored.empty()) stored.push_back({{.DayNum = day}});
  return T.replace(e, isDay(day), stored);
}

Rc SqlReplaceRows_PeriodAttendance(SqlErrorList& e, std::int16_t dayNum, std::span<const std::int64_t> oldStuRefNums,
                                   std::span<const Row> newRows) {
  std::vector<Row> stored;
  for (const Row& r : newRows) stored.push_back(asStored(r, dayNum));
  return T.replace(e, isDay(dayNum) && T.isAny(2, oldStuRefNums), stored);
}

Rc SqlSaveRows_PeriodAttendance(SqlErrorList& e, std::span<const Row> rows) { return T.save(e, rows); }

Rc SqlFetchMarkedDays_PeriodAttendance(SqlErrorList& e, std::vector<std::int16_t>& dayNums, std::uint32_t stuRefNum) {
  dayNums.clear();
  Cond marked;
  for (std::int16_t id = 3; id <= 21; id += 2) marked = marked || T.ne(id, {.i = 0});
  return T.each(e, {.where = T.eq(2, Arg(stuRefNum)) && marked, .order = "DayNum", .only = {1}}, [&](const Row& r) {
    if (r.DayNum >= 1 && r.DayNum <= SchoolDayCount) dayNums.push_back(r.DayNum);
  });
}
