#include "sql/tables/Sql_Standards.h"

#include "sql/tables/Sql_Students.h"
#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

namespace {
constexpr const char* byStudent = "PRIMARY KEY(`AutoSequenceID`,`StuRefNum`),KEY(`StuRefNum`)";

namespace basic {
using Row = StandardsBasicRow;
template <auto level>
constexpr Column<Row> ofMca(Column<Row> column) {  // 0 in rows of other types
  column.out = [](const Row& r, Value& v) { v.i = r.RecordType == 3 ? r.*level : 0; };
  return column;
}
constexpr auto columns =
    Numbered<Row>({unread<Row>("AutoSequenceID", Sql::Integer, 0, "NOT NULL AUTO_INCREMENT"),
                   COLUMN(StuRefNum, Sql::BigInt), COLUMN(RecordType), COLUMN(BasicTest), COLUMN(BasicResult),
                   COLUMN(TestDate, Sql::Date), COLUMN(TestScore), COLUMN(TestName), COLUMN(Comment),
                   ofMca<&Row::GradeLevel>(COLUMN(GradeLevel)), ofMca<&Row::ProfLevel>(COLUMN(ProfLevel))});
const Table<Row> T{names::Standards_Basic, columns, {}, byStudent};
}  // namespace basic

namespace high {
using Row = StandardsHighRow;
constexpr auto columns = Numbered<Row>(
    {unread<Row>("AutoSequenceID", Sql::Integer, 0, "NOT NULL AUTO_INCREMENT"), COLUMN(StuRefNum, Sql::BigInt),
     COLUMN(HighStandardNum), COLUMN(Result), COLUMN(TestDate, Sql::Date), COLUMN(CourseNum), COLUMN(CourseName),
     COLUMN(Teacher), COLUMN(Comment), COLUMN(Status), COLUMN(TechRequirement), COLUMN(CourseYear)});
const Table<Row> T{names::Standards_High, columns, {}, byStudent};
}  // namespace high

namespace narratives {
using Row = StandardsNarrativeRec;
constexpr auto columns = Numbered<Row>({COLUMN(StuRefNum, Sql::BigInt), COLUMN(Narrative, Sql::Text)});
const Table<Row> T{names::Standards_Narratives, columns, {1}};
}  // namespace narratives

namespace courses {
struct Row : StandardOfCourse {
  FixedText<4> TheYear;
};
constexpr auto columns = Numbered<Row>({COLUMN(TheYear), COLUMN(CourseNum), COLUMN(Standard)});
const Table<Row> T{names::Standards_Courses, columns, {1, 2, 3}};
}  // namespace courses

Cond of(std::uint32_t ref) { return {"StuRefNum=?", {Arg(ref)}}; }
}  // namespace

Rc SqlFetchAll_Standards_Basic(SqlErrorList& e, std::vector<StandardsBasicRow>& rows) {
  return basic::T.all(e, {}, rows);
}
Rc SqlFetchByStuRefNum_Standards_Basic(SqlErrorList& e, std::uint32_t ref, std::vector<StandardsBasicRow>& rows) {
  return basic::T.all(e, {.where = of(ref)}, rows);
}
Rc SqlInsert_Standards_Basic(SqlErrorList& e, std::span<const StandardsBasicRow> rows) {
  return basic::T.insert(e, rows);
}
Rc SqlWriteRecordType_Standards_Basic(SqlErrorList& e, std::uint32_t ref, int type,
                                      std::span<const StandardsBasicRow> rows) {
  return basic::T.replace(e, of(ref) && Cond{"RecordType=?", {Arg(type)}}, rows);
}

Rc SqlUpdate_Standards_Basic(SqlErrorList& e, const StandardsBasicRow& row) {
  const Cond same = of(row.StuRefNum) && basic::T.eq(basic::T.id("BasicTest"), {.i = row.BasicTest}) &&
                    basic::T.eq(basic::T.id("TestDate"), {.t = row.TestDate}) &&
                    basic::T.eq(basic::T.id("TestName"), {.s = row.TestName.str()});
  std::int32_t found = 0;
  const Rc rc = basic::T.count(e, same, found);
  if (!SqlSucceeded(rc)) return rc;
  return found ? basic::T.update(e, row, same) : SqlNoData;
}

Rc SqlFetchAll_Standards_High(SqlErrorList& e, std::vector<StandardsHighRow>& rows) { return high::T.all(e, {}, rows); }
namespace {
Rc fetchByStudent(SqlErrorList& e, Cond which, ByStuRefNum<StandardsHighRow>& ofStudent) {
  ofStudent.clear();
  return high::T.each(e, {.where = std::move(which)},
                      [&](const StandardsHighRow& row) { ofStudent[row.StuRefNum].push_back(row); });
}
}  // namespace
Rc SqlFetchAll_Standards_High(SqlErrorList& e, ByStuRefNum<StandardsHighRow>& ofStudent) {
  return fetchByStudent(e, {}, ofStudent);
}
Rc SqlFetchStudents_Standards_High(SqlErrorList& e, std::span<const std::int64_t> refs,
                                   ByStuRefNum<StandardsHighRow>& ofStudent) {
  return fetchByStudent(e, high::T.isAny(1, refs), ofStudent);
}
Rc SqlFetchByStuRefNum_Standards_High(SqlErrorList& e, std::uint32_t ref, std::vector<StandardsHighRow>& rows) {
  return high::T.all(e, {.where = of(ref), .order = "HighStandardNum"}, rows);
}
Rc SqlInsert_Standards_High(SqlErrorList& e, std::span<const StandardsHighRow> rows) { return high::T.insert(e, rows); }
Rc SqlWriteStudent_Standards_High(SqlErrorList& e, std::uint32_t ref, std::span<const StandardsHighRow> rows) {
  return high::T.replace(e, of(ref), rows);
}
Rc SqlDeleteByStuRefNumAndHighStandardNum_Standards_High(SqlErrorList& e, std::uint32_t ref, std::string_view standard,
                                                         int result) {
  return high::T.remove(e, of(ref) && Cond{"HighStandardNum=? AND Result=?", {Arg(standard), Arg(result)}});
}

Rc SqlFetchAll_Standards_Narratives(SqlErrorList& e, std::vector<StandardsNarrativeRec>& rows) {
  return narratives::T.all(e, {}, rows);
}
Rc SqlFetchByStuRefNum_Standards_Narratives(SqlErrorList& e, std::uint32_t ref, StandardsNarrativeRec& narrative) {
  narrative = {};
  const Rc rc = narratives::T.one(e, {.where = of(ref)}, narrative);
  return SqlIsNoData(rc) ? Rc{0} : rc;
}
Rc SqlWriteStudent_Standards_Narratives(SqlErrorList& e, const StandardsNarrativeRec& narrative) {
  return narratives::T.replace(e, of(narrative.StuRefNum), std::span(&narrative, narrative.Narrative.empty() ? 0 : 1));
}

Rc SqlFetchStandard_Standards_Courses(SqlErrorList& e, int year, std::string_view standard,
                                      std::vector<std::int16_t>& numbers, bool lock) {
  numbers.clear();
  const Cond which = courses::T.eq(1, {.s = std::to_string(year)}) && courses::T.eq(3, {.s = std::string(standard)});
  return courses::T.each(e, {.where = which, .order = "CourseNum", .lock = lock},
                         [&](const courses::Row& r) { numbers.push_back(r.CourseNum); });
}

Rc SqlFetchByTheYear_Standards_Courses(SqlErrorList& e, int year, std::vector<StandardOfCourse>& rows) {
  rows.clear();
  return courses::T.each(e, {.where = courses::T.eq(1, {.s = std::to_string(year)}), .order = "CourseNum,Standard"},
                         [&](const courses::Row& r) { rows.push_back(r); });
}

Rc SqlWriteStandard_Standards_Courses(SqlErrorList& e, int year, std::string_view standard,
                                      std::span<const std::int16_t> numbers) {
  std::vector<courses::Row> rows;
  for (const auto number : numbers) rows.push_back({{number, standard}, std::to_string(year)});
  return courses::T.replace(
      e, courses::T.eq(1, {.s = std::to_string(year)}) && courses::T.eq(3, {.s = std::string(standard)}), rows);
}

Rc SqlGetStudentGSY_Standards_Basic(SqlErrorList& e, std::uint32_t ref, std::int16_t& year) {
  StudentsRow student;
  const Rc rc = StudentsTable.one(e, {.where = of(ref), .only = {StudentsTable.id("GradStandardYear")}}, student);
  if (SqlSucceededOrNoData(rc)) year = student.GradStandardYear;
  return SqlIsNoData(rc) ? Rc{0} : rc;
}

Rc SqlSetStudentGSY_Standards_Basic(SqlErrorList& e, std::uint32_t ref, int year) {
  StudentsRow student;
  student.GradStandardYear = static_cast<std::int16_t>(year);
  return StudentsTable.update(e, student, of(ref), std::array{StudentsTable.id("GradStandardYear")});
}

Rc SqlSetMissingGSY_Standards_Basic(SqlErrorList& e, std::span<const std::int64_t> refs, int year) {
  StudentsRow student;
  student.GradStandardYear = static_cast<std::int16_t>(year);
  const Cond lacking =
      StudentsTable.isAny(StudentsTable.id("StuRefNum"), refs) && Cond{"IFNULL(GradStandardYear,0)=0", {}};
  return StudentsTable.update(e, student, lacking, std::array{StudentsTable.id("GradStandardYear")});
}

Rc SqlFetchAllGSY_Standards_Basic(SqlErrorList& e, std::unordered_map<std::uint32_t, std::int16_t>& yearOfStudent) {
  yearOfStudent.clear();
  const Pick pick{.only = {StudentsTable.id("StuRefNum"), StudentsTable.id("GradStandardYear")}};
  return StudentsTable.each(e, pick, [&](const StudentsRow& r) { yearOfStudent[r.StuRefNum] = r.GradStandardYear; });
}
