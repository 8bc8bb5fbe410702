#include "sql/tables/Sql_StudentLunch.h"

#include <unordered_set>

#include "sql/tables/chosen_lunch_rows.h"
#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

namespace {
struct Row : StudentLunchRecord {
  std::uint32_t StuRefNum = 0;
};
constexpr Column<Row> isAllowedCharges{1,
                                       "IsAllowedCharges",
                                       Sql::Boolean,
                                       0,
                                       [](const Row& r, Value& v) { v.i = !r.NoCharges; },
                                       [](Row& r, const Value& v) { r.NoCharges = !v.null && v.i == 0; },
                                       "DEFAULT 1"};
constexpr auto columns = Numbered<Row>(
    {COLUMN(StuRefNum), COLUMN(LunchStatus), isAllowedCharges, centsCol<&Row::Balance, 2, Row>(1, "Balance", 10)});
const Table<Row> T{names::StudentLunch, columns, {1}};
}  // namespace

Rc SqlFetchOne_StudentLunch(SqlErrorList& e, StudentLunchRecord& record, std::uint32_t stuRefNum, bool lock) {
  Row row;
  const Rc rc = T.one(e, {.where = OfStudent(stuRefNum), .lock = lock}, row);
  if (!SqlSucceededOrNoData(rc)) return rc;
  record = row;
  return 0;
}

Rc SqlFetchAll_StudentLunch(SqlErrorList& e, std::unordered_map<std::uint32_t, StudentLunchRecord>& students) {
  students.clear();
  return T.each(e, {}, [&](const Row& row) { students[row.StuRefNum] = row; });
}

Rc SqlSave_StudentLunch(SqlErrorList& e, std::uint32_t stuRefNum, const StudentLunchRecord& record) {
  return SqlSaveAll_StudentLunch(e, {{stuRefNum, record}});
}

Rc SqlSaveAll_StudentLunch(SqlErrorList& e, const std::unordered_map<std::uint32_t, StudentLunchRecord>& students) {
  std::vector<Row> rows;
  for (const auto& [stuRefNum, record] : students) {
    if (const Rc rc = RefuseNobody(e, stuRefNum); !SqlSucceeded(rc)) return rc;
    rows.push_back({record, stuRefNum});
  }
  return T.save(e, rows);
}

Rc SqlAddToBalances_StudentLunch(SqlErrorList& e, const std::map<std::uint32_t, std::int64_t>& cents) {
  constexpr int studentsAtOnce = 1000;
  Rc rc = 0;
  for (auto next = cents.begin(); next != cents.end() && SqlSucceeded(rc);) {
    std::string rows;
    std::vector<Value> args;
    for (int n = 0; n < studentsAtOnce && next != cents.end(); ++n, ++next) {
      Str_AppendTo(rows, ",", "(?,'',1,?/100)");
      args.insert(args.end(), {Arg(next->first), Arg(next->second)});
    }
    rc = T.connection().run(e,
                            "INSERT INTO `" + T.name() + "` (StuRefNum,LunchStatus,IsAllowedCharges,Balance) VALUES " +
                                rows + " ON DUPLICATE KEY UPDATE Balance=COALESCE(Balance,0)+VALUES(Balance)",
                            args);
  }
  return rc;
}

Rc SqlLockRow_StudentLunch(SqlErrorList& e, std::uint32_t stuRefNum) {
  // An INSERT would wait for seconds while others have the account.
  bool exists = false;
  const Rc rc = T.each(e, {.where = OfStudent(stuRefNum), .lock = 1}, [&](auto&) { exists = true; });
  if (exists || !SqlSucceeded(rc)) return rc;
  // One statement, since two users who first looked for the row would both miss it.
  const std::string text = "INSERT INTO `" + T.name() +
                           "` (StuRefNum,LunchStatus,IsAllowedCharges,Balance) VALUES (?,'',1,0) "
                           "ON DUPLICATE KEY UPDATE StuRefNum=VALUES(StuRefNum)";
  return T.connection().run(e, text, std::array{Arg(stuRefNum)});
}

Rc SqlLockFree_StudentLunch(SqlErrorList& e, std::vector<std::uint32_t>& held) {
  held.clear();
  std::unordered_set<std::int64_t> locked;
  const std::string all = "SELECT StuRefNum FROM " + SqlName(T.name());
  const Rc rc = T.connection().rows(e, all + " FOR UPDATE SKIP LOCKED", {}, [&](auto row) { locked.insert(row[0].i); });
  if (!SqlSucceeded(rc)) return rc;
  return T.connection().rows(e, all + " WHERE StuRefNum<>0", {}, [&](std::span<const Value> row) {
    if (!locked.contains(row[0].i)) held.push_back(static_cast<std::uint32_t>(row[0].i));
  });
}
