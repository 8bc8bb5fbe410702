#include "sql/tables/Sql_TestScores.h"

#include <algorithm>

#include "sql/tables/named_columns.h"

namespace {
using Row = TestScoreRec;
constexpr Column<Row> scoreType() {
  Column<Row> column = COLUMN(ScoreType);
  column.in = [](Row& r, const Value& v) { r.ScoreType = v.i < 0 || v.i > 255 ? 0 : static_cast<std::uint8_t>(v.i); };
  return column;
}
constexpr auto columns =
    Numbered<Row>({unread<Row>("AutoSequenceID", Sql::Integer, 0, "NOT NULL AUTO_INCREMENT"),
                   COLUMN(StuRefNum, Sql::BigInt), COLUMN(Date, Sql::Date), COLUMN(IsUsed), COLUMN(Test), COLUMN(Grade),
                   COLUMN(Score), scoreType(), COLUMN(TestScoresComment), COLUMN(DateType)});
const Table<Row> T{names::TestScores, columns, {}, "PRIMARY KEY(`AutoSequenceID`,`StuRefNum`),KEY(`StuRefNum`)"};

Rc fetchByStudent(SqlErrorList& e, const Cond& where, std::vector<TestScoreRec>& scores) {
  const Rc rc = T.all(e, {.where = where}, scores);
  std::ranges::stable_sort(scores, {}, &TestScoreRec::StuRefNum);
  return rc;
}
}  // namespace

Rc SqlFetchAll_TestScores(SqlErrorList& e, std::vector<TestScoreRec>& scores) { return fetchByStudent(e, {}, scores); }

Rc SqlFetchOfStudents_TestScores(SqlErrorList& e, std::span<const std::int64_t> refs,
                                 std::vector<TestScoreRec>& scores) {
  return fetchByStudent(e, T.isAny(1, refs), scores);
}

Rc SqlInsert_TestScores(SqlErrorList& e, std::span<const TestScoreRec> scores) { return T.insert(e, scores); }

Rc SqlFetchByStuRefNum_TestScores(SqlErrorList& e, std::uint32_t ref, std::vector<TestScoreRec>& scores) {
  return T.all(e, {.where = T.eq(1, Arg(ref))}, scores);
}

Rc SqlWriteStudent_TestScores(SqlErrorList& e, std::uint32_t ref, std::span<const TestScoreRec> scores) {
  std::vector<TestScoreRec> rows;
  std::ranges::copy_if(scores, std::back_inserter(rows), &TestScoreRec::IsUsed);
  for (auto& row : rows) row.StuRefNum = ref;
  return T.replace(e, T.eq(1, Arg(ref)), rows);
}
