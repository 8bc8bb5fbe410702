#include "sql/tables/Sql_Incoming.h"

#include "sql/tables/named_columns.h"

namespace {
constexpr const char* oneTeacher = "INDEX OneTeacher (Year,Building,TeacherNumber)";

namespace grades {
using Row = IncomingGradeRow;
constexpr auto columns = Numbered<Row>({COLUMN(Year),
                                        COLUMN(Building),
                                        COLUMN(TeacherNumber),
                                        COLUMN(TeacherName),
                                        COLUMN(StuRefNum, Sql::BigInt),
                                        COLUMN(StudentRecordNumber),
                                        COLUMN(CourseNumber),
                                        COLUMN(MidtermComment),
                                        COLUMN(FinalComment),
                                        COLUMN(TermNumber),
                                        COLUMN(SectionID),
                                        COLUMN_AS("Midterm_SubTermGrade1", Midterm[0]),
                                        COLUMN_AS("Midterm_SubTermGrade2", Midterm[1]),
                                        COLUMN_AS("Midterm_SubTermGrade3", Midterm[2]),
                                        COLUMN_AS("Midterm_ExamGrade", Midterm[3]),
                                        COLUMN_AS("Midterm_TermGrade", Midterm[4]),
                                        COLUMN_AS("Midterm_YearGrade", Midterm[5]),
                                        COLUMN_AS("Final_SubTermGrade1", Final[0]),
                                        COLUMN_AS("Final_SubTermGrade2", Final[1]),
                                        COLUMN_AS("Final_SubTermGrade3", Final[2]),
                                        COLUMN_AS("Final_ExamGrade", Final[3]),
                                        COLUMN_AS("Final_TermGrade", Final[4]),
                                        COLUMN_AS("Final_YearGrade", Final[5]),
                                        COLUMN(IsStillInThisClass, Sql::SmallInt)});
const Table<Row> T{names::IncomingGrades, columns, {}, oneTeacher};
}  // namespace grades

namespace results {
using Row = IncomingSBResultRow;
constexpr auto columns = Numbered<Row>({COLUMN(Year),         COLUMN(Building),         COLUMN(TeacherNumber),
                                        COLUMN(TeacherName),  COLUMN(StuRefNum),        COLUMN(StudentRecordNumber),
                                        COLUMN(TermNumber),   COLUMN(SectionID),        COLUMN(SubjectAreaID),
                                        COLUMN(StandardID),   COLUMN(BenchmarkGroupID), COLUMN(BenchmarkID),
                                        COLUMN(InstanceID),   COLUMN(ResultID),         COLUMN(Comment),
                                        COLUMN(Term),         COLUMN(ResultPercent),    COLUMN(GradeLevel),
                                        COLUMN(TwoDigitYear), COLUMN(Date, Sql::Date),  COLUMN(IsCalculated),
                                        COLUMN(IsUsed),       COLUMN(IsStandardResult), COLUMN(RedundantPeriod),
                                        COLUMN(VrdIndex)});
const Table<Row> T{names::IncomingStandardsAndBenchmarks, columns, {}, oneTeacher};
}  // namespace results

namespace high {
using Row = IncomingHighStandardRow;
constexpr auto columns =
    Numbered<Row>({COLUMN(Year), COLUMN(Building), COLUMN(TeacherNumber), COLUMN(TeacherName), COLUMN(StuRefNum),
                   COLUMN(StudentRecordNumber), COLUMN(CourseNumber), COLUMN(TermNumber), COLUMN(SectionID),
                   COLUMN(RedundantPeriod), COLUMN(VrdIndex), COLUMN(HighStandardNumber), COLUMN(Result),
                   COLUMN(Date, Sql::Date), COLUMN(Comment), COLUMN(Status), COLUMN(TechRequirement)});
const Table<Row> T{names::IncomingStandardsMN, columns, {}, oneTeacher};
}  // namespace high

Cond ofTeacher(const IncomingTeacherKey& key) {
  return {"Year=? AND Building=? AND TeacherNumber=?", {Arg(key.Year), Arg(key.Building), Arg(key.TeacherNumber)}};
}
Pick locked(const IncomingTeacherKey& key) { return {.where = ofTeacher(key), .lock = 1}; }

Rc moreHasCome(SqlErrorList& e) {
  AddProgramErrorToErrorList(e, "The teacher has sent more in the meantime. Please import again.");
  return -1;
}
}  // namespace

Rc SqlCountTeachers_Incoming(SqlErrorList& e, const TableName& table, int year, int building, std::int32_t& teachers) {
  return SqlDefaultConnection.rows(
      e, "SELECT COUNT(DISTINCT TeacherNumber) FROM `" + table.text() + "` WHERE Year=? AND Building=?",
      std::array{Arg(year), Arg(building)},
      [&](std::span<const Value> v) { teachers = static_cast<std::int32_t>(v[0].i); });
}

Rc ReadByTeacher_Incoming(SqlErrorList& e, const IncomingTeacherKey& key, std::vector<IncomingGradeRow>& rows) {
  return grades::T.all(e, {.where = ofTeacher(key)}, rows);
}
Rc ReadByTeacher_Incoming(SqlErrorList& e, const IncomingTeacherKey& key, std::vector<IncomingSBResultRow>& rows) {
  return results::T.all(e, locked(key), rows);
}
Rc ReadByTeacher_Incoming(SqlErrorList& e, const IncomingTeacherKey& key, std::vector<IncomingHighStandardRow>& rows) {
  return high::T.all(e, locked(key), rows);
}

Rc SqlDeleteTeacher_Incoming(SqlErrorList& e, const TableName& table, const IncomingTeacherKey& key,
                             std::size_t rowsRead) {
  AllOrNothing removing;
  const Cond where = ofTeacher(key);
  std::int64_t removed = 0;
  const Rc rc =
      SqlDefaultConnection.run(e, "DELETE FROM `" + table.text() + "` WHERE " + where.text, where.args, &removed);
  if (!SqlSucceeded(rc)) return rc;
  return removed == static_cast<std::int64_t>(rowsRead) ? removing.commit(e) : moreHasCome(e);
}

Rc SqlReplaceTeacher_IncomingGrades(SqlErrorList& e, const IncomingTeacherKey& key,
                                    const std::vector<IncomingGradeRow>& read,
                                    std::span<const IncomingGradeRow> waiting) {
  AllOrNothing replacing;  // the table has no key to tell single rows apart
  std::vector<IncomingGradeRow> now;
  Rc rc = grades::T.all(e, locked(key), now);
  if (SqlSucceeded(rc) && now != read) return moreHasCome(e);
  if (SqlSucceeded(rc)) rc = SqlDeleteTeacher_Incoming(e, names::IncomingGrades, key, read.size());
  if (SqlSucceeded(rc) && !waiting.empty()) {
    rc = grades::T.insert(e, waiting);
    if (SqlSucceeded(rc)) rc = grades::T.all(e, locked(key), now);
    if (SqlSucceeded(rc) && now.size() != waiting.size()) return moreHasCome(e);
  }
  return SqlSucceeded(rc) ? replacing.commit(e) : rc;
}
