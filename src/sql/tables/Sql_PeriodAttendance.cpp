#include <algorithm>

#include "sql/table.h"
#include "sql/tables/Sql_Attendance.h"

namespace {
using Row = PeriodAttendanceRow;

template <std::size_t k>
constexpr Column<Row> attend(std::int16_t id, const char* name) {
  return item<&Row::Attend, k, Row>(id, name, Sql::SmallInt);
}
template <std::size_t k>
constexpr Column<Row> reason(std::int16_t id, const char* name) {
  auto column = item<&Row::Reason, k, Row>(id, name, Sql::SmallInt);
  column.out = [](const Row& r, Value& v) { v.i = r.Attend[k] ? r.Reason[k] : 0; };
  return column;
}
// clang-format off
constexpr Column<Row> columns[] = {
    col<&Row::DayNum, Row>(1, "DayNum", Sql::SmallInt), col<&Row::StuRefNum, Row>(2, "StuRefNum", Sql::BigInt),
    attend<0>(3, "Per01Attend"),  reason<0>(4, "Per01Reason"),  attend<1>(5, "Per02Attend"),  reason<1>(6, "Per02Reason"),
    attend<2>(7, "Per03Attend"),  reason<2>(8, "Per03Reason"),  attend<3>(9, "Per04Attend"),  reason<3>(10, "Per04Reason"),
    attend<4>(11, "Per05Attend"), reason<4>(12, "Per05Reason"), attend<5>(13, "Per06Attend"), reason<5>(14, "Per06Reason"),
    attend<6>(15, "Per07Attend"), reason<6>(16, "Per07Reason"), attend<7>(17, "Per08Attend"), reason<7>(18, "Per08Reason"),
    attend<8>(19, "Per09Attend"), reason<8>(20, "Per09Reason"), attend<9>(21, "Per10Attend"), reason<9>(22, "Per10Reason"),
};
// clang-format on
const Table<Row> T{names::PeriodAttendance, columns, {1, 2}};

Cond isDay(std::int16_t day) { return T.eq(1, {.i = day}); }
}  // namespace

Rc SqlFetchAll_PeriodAttendance(SqlErrorList& e, std::vector<Row>& rows) {
  const Cond schoolDay = T.ge(1, {.i = 1}) && T.le(1, {.i = SchoolDayCount});
  return T.all(e, {.where = schoolDay && T.ne(2, {.i = 0}), .order = "DayNum,StuRefNum"}, rows);
}

Rc SqlFetchByDayNum_PeriodAttendance(SqlErrorList& e, std::vector<Row>& rows, std::int16_t dayNum, std::int16_t lock) {
  Rc rc = T.all(e, {.where = isDay(dayNum), .order = "StuRefNum", .lock = lock}, rows);
  if (SqlSucceeded(rc) && lock == 1 && rows.empty()) rc = T.insert(e, Row{.DayNum = dayNum});
  std::erase_if(rows, [](const Row& r) { return r.StuRefNum == 0; });
  return rc;
}

Rc SqlWriteDay_PeriodAttendance(SqlErrorList& e, std::int16_t dayIndex, std::span<const Row> rows) {
  const auto day = static_cast<std::int16_t>(dayIndex + 1);
  std::vector<Row> stored;
  for (Row r : rows) {
    r.DayNum = day;
    if (r.StuRefNum) stored.push_back(r);
  }
  if (stored.empty()) stored.push_back({.DayNum = day});
  return T.replace(e, isDay(day), stored);
}

Rc SqlFetchMarkedDays_PeriodAttendance(SqlErrorList& e, std::vector<std::int16_t>& dayNums, std::uint32_t stuRefNum) {
  dayNums.clear();
  Cond marked;
  for (std::int16_t id = 3; id <= 21; id += 2) marked = marked || T.ne(id, {.i = 0});
  return T.each(e, {.where = T.eq(2, Arg(stuRefNum)) && marked, .order = "DayNum", .only = {1}}, [&](const Row& r) {
    if (r.DayNum >= 1 && r.DayNum <= SchoolDayCount) dayNums.push_back(r.DayNum);
  });
}
