#include "sql/tables/Sql_Transcript.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

// A number with three decimals in a float column. The driver's value is slightly off, so it is rounded.
#define THOUSANDTHS(name, digits) thousandths<&Row::name, Row>(#name, digits)

namespace {
template <auto P, class R>
constexpr Column<R> thousandths(const char* name, int digits) {
  auto column = col<P, R>(1, name, Sql::Float, static_cast<std::uint16_t>(digits * 100 + 3));
  column.in = [](R& r, const Value& v) { r.*P = v.null ? 0 : std::round(v.d * 1000) / 1000; };
  return column;
}

namespace lines {
using Row = TranscriptLine;
constexpr auto columns =
    Numbered<Row>({unread<Row>("AutoSequenceID", Sql::Integer, 0, "NOT NULL AUTO_INCREMENT"), COLUMN(CourseNum),
                   COLUMN(Year), COLUMN(StuRefNum, Sql::BigInt), COLUMN(TermNumber), COLUMN(GradeNumber),
                   COLUMN(IsStudentInGPA), COLUMN(IsStudentInGCR), COLUMN(IsTransferGrade), COLUMN(GradeLevel),
                   COLUMN(Comment), col<&Row::InstitutionProviding, Row>(1, "InstitutionProviding", Sql::VarChar, 8)});
const Table<Row> T{names::Transcript_Students,
                   columns,
                   {},
                   "PRIMARY KEY(`AutoSequenceID`,`CourseNum`,`Year`,`StuRefNum`,`TermNumber`),KEY(`StuRefNum`)"};
}  // namespace lines

namespace courses {
using Row = TranscriptCourse;
constexpr auto columns = Numbered<Row>({COLUMN(CourseNum),
                                        COLUMN(Year),
                                        COLUMN(CourseName),
                                        THOUSANDTHS(CourseWeight, 6),
                                        COLUMN(Divisor),
                                        COLUMN(IsCourseInGPA),
                                        COLUMN(IsCourseInGCR),
                                        COLUMN(IsCourseOnReportCard),
                                        COLUMN(GradingScaleType),
                                        COLUMN(CourseArea),
                                        COLUMN(CourseTitle),
                                        COLUMN(NcesCourseLevel),
                                        COLUMN(SequenceTerm),
                                        COLUMN(SequenceYear),
                                        COLUMN(Subject1),
                                        COLUMN(Subject2),
                                        COLUMN(Subject3),
                                        COLUMN(AvailableCreditAndSequence),
                                        COLUMN(CourseDescription),
                                        col<&Row::SchoolingLevel, Row>(1, "SchoolingLevel", Sql::VarChar, 1),
                                        col<&Row::ScedCourseLevel, Row>(1, "ScedCourseLevel", Sql::VarChar, 1),
                                        COLUMN(CourseSite),
                                        COLUMN(AccredProgArea),
                                        COLUMN(CourseSite1),
                                        COLUMN(CourseSite2),
                                        COLUMN(CourseSite3)});
const Table<Row> T{names::Transcript_Courses, columns, {1, 2}};
constexpr const char* valid = "CourseNum>0 AND CourseNum<1000";

Row codesOfItsYear(Row course) {
  if (course.Year < 2010) {
    course.AvailableCreditAndSequence = course.CourseDescription = 0;
    course.SchoolingLevel = course.ScedCourseLevel = "";
  } else {
    course.CourseArea = course.CourseTitle = course.NcesCourseLevel = course.SequenceTerm = course.SequenceYear = 0;
    course.Subject1 = course.Subject2 = course.Subject3 = 0;
  }
  return course;
}
}  // namespace courses

namespace grades {
using Row = TranscriptGrade;
constexpr Column<Row> gradeName() {
  Column<Row> column = COLUMN(GradeName);
  column.in = [](Row& r, const Value& v) { r.GradeName = (v.s + "  ").substr(0, 2); };
  return column;
}
constexpr auto columns = Numbered<Row>({COLUMN(Year), COLUMN(GradeNumber), gradeName(), THOUSANDTHS(GradeValue, 6),
                                        COLUMN(IsGradeInGPA), COLUMN(IsGradeInGCR)});
const Table<Row> T{names::Transcript_Grades, columns, {2, 1}};
}  // namespace grades

namespace base {
using Row = TranscriptBase;
constexpr auto columns =
    Numbered<Row>({COLUMN(StuRefNum, Sql::BigInt), THOUSANDTHS(CreditsEarned, 9), THOUSANDTHS(CreditsAttempted, 9),
                   THOUSANDTHS(GradePoints, 9), COLUMN(BaseComment, Sql::Text), COLUMN(TransComment, Sql::Text)});
const Table<Row> T{names::Transcript_Base, columns, {1}};
}  // namespace base

namespace carnegie {
using Row = TranscriptCarnegie;
constexpr auto columns = Numbered<Row>({COLUMN_AS("RaceCode1", RaceCode[0]), COLUMN_AS("RaceCode2", RaceCode[1]),
                                        COLUMN_AS("RaceCode3", RaceCode[2]), COLUMN_AS("RaceCode4", RaceCode[3]),
                                        COLUMN_AS("RaceCode5", RaceCode[4]), COLUMN(CarnegieDivisor)});
const Table<Row> T{names::Transcript_Carnegie, columns, {}};
}  // namespace carnegie

Cond ofStudents(const TableCore& table, std::span<const std::uint32_t> refs) {
  return table.isAny(table.id("StuRefNum"), std::vector<std::int64_t>(refs.begin(), refs.end()));
}
Cond ofYear(int year) { return year ? Cond{"Year=?", {Arg(year)}} : Cond{}; }
}  // namespace

Rc SqlFetchLines_Transcript_Students(SqlErrorList& e, const TranscriptLineQuery& query,
                                     std::vector<TranscriptLine>& found) {
  Cond where = ofYear(query.year);
  if (query.stuRefNum) where = std::move(where) && OfStudent(query.stuRefNum);
  if (query.lowestGradeLevel) where = std::move(where) && Cond{"GradeLevel>=?", {Arg(*query.lowestGradeLevel)}};
  if (query.highestGradeLevel) where = std::move(where) && Cond{"GradeLevel<=?", {Arg(*query.highestGradeLevel)}};
  const Rc rc = lines::T.all(e, {.where = where, .order = "AutoSequenceID"}, found);
  std::ranges::stable_sort(found, {},
                           [](const TranscriptLine& line) { return std::tuple(line.StuRefNum, line.CourseNum); });
  return rc;
}

Rc SqlInsert_Transcript_Students(SqlErrorList& e, std::span<const TranscriptLine> rows) {
  return lines::T.insert(e, rows);
}

Rc SqlUpdateGrade_Transcript_Students(SqlErrorList& e, const TranscriptLine& stored, std::int16_t grade) {
  const Cond same{
      "StuRefNum=? AND Year=? AND CourseNum=? AND TermNumber=? AND IFNULL(GradeNumber,0)=? AND "
      "IFNULL(IsTransferGrade,0)=? LIMIT 1",
      {Arg(stored.StuRefNum), Arg(stored.Year), Arg(stored.CourseNum), Arg(stored.TermNumber), Arg(stored.GradeNumber),
       Arg(stored.IsTransferGrade)}};
  return lines::T.update(e, {.GradeNumber = grade}, same, std::array{lines::T.id("GradeNumber")});
}

Rc SqlWriteStudent_Transcript_Students(SqlErrorList& e, std::uint32_t ref, std::span<const TranscriptLine> rows) {
  return lines::T.replace(e, OfStudent(ref), rows);
}

Rc SqlWriteStudentsYear_Transcript_Students(SqlErrorList& e, std::span<const std::uint32_t> refs, int year,
                                            std::span<const TranscriptLine> rows) {
  return lines::T.replace(e, ofStudents(lines::T, refs) && Cond{"Year=? AND IsTransferGrade=0", {Arg(year)}}, rows);
}

Rc SqlRenumberCourses_Transcript_Students(SqlErrorList& e, int year, const std::map<int, int>& numbers) {
  if (numbers.empty()) return 0;
  std::string cases;
  for (const auto& [from, to] : numbers) cases += Fmt(" WHEN %d THEN %d", from, to);
  const std::vector<Value> args{Arg(year)};
  return SqlDefaultConnection.run(e,
                                  "UPDATE " + SqlName(names::Transcript_Students) + " SET CourseNum=CASE CourseNum" +
                                      cases + " ELSE CourseNum END WHERE Year=?",
                                  args);
}

Rc SqlFetchByYear_Transcript_Courses(SqlErrorList& e, int year, std::vector<TranscriptCourse>& found) {
  return courses::T.all(e, {.where = ofYear(year) && Cond{courses::valid, {}}, .order = "Year,CourseNum"}, found);
}

Rc SqlFetchByYearAndCourseNum_Transcript_Courses(SqlErrorList& e, int year, int number, TranscriptCourse& course) {
  course = {};
  return courses::T.one(e, {.where = {"Year=? AND CourseNum=?", {Arg(year), Arg(number)}}}, course);
}

Rc SqlSave_Transcript_Courses(SqlErrorList& e, std::span<const TranscriptCourse> rows) {
  std::vector<TranscriptCourse> stored;
  std::ranges::transform(rows, std::back_inserter(stored), courses::codesOfItsYear);
  return courses::T.save(e, stored);
}

Rc SqlFetchByYear_Transcript_Grades(SqlErrorList& e, int year, std::vector<TranscriptGrade>& found) {
  return grades::T.all(e, {.where = ofYear(year), .order = "Year,GradeNumber"}, found);
}
Rc SqlSave_Transcript_Grades(SqlErrorList& e, std::span<const TranscriptGrade> rows) { return grades::T.save(e, rows); }

Rc SqlFetchState_Transcript_Catalogues(SqlErrorList& e, std::string& state) {
  state.clear();
  const auto add = [&](std::span<const Value> row) { state += row[0].s + " "; };
  Rc rc = 0;
  for (const TableCore* table : {static_cast<const TableCore*>(&courses::T), static_cast<const TableCore*>(&grades::T)})
    if (SqlSucceeded(rc))
      rc = SqlDefaultConnection.rows(
          e, "SELECT CONCAT_WS(' ',COUNT(*)," + table->checksum() + ") FROM " + SqlName(table->name()), {}, add);
  return rc;
}

GradeValueTable TranscriptGradeValues(std::span<const TranscriptGrade> ofOneYear) {
  GradeValueTable values;
  values.fill({.IsCredit = true, .IsInGPA = true});
  for (const auto& grade : ofOneYear) {
    if (grade.GradeNumber < 0) continue;
    auto& row = values[static_cast<std::size_t>(grade.GradeNumber % 100)];
    (grade.GradeNumber < 100   ? row.Value
     : grade.GradeNumber < 200 ? row.RaisedValue
                               : row.LoweredValue) = static_cast<float>(grade.GradeValue);
    row.Name = grade.GradeName;
    row.IsInGPA = grade.IsGradeInGPA;
    row.IsCredit = grade.IsGradeInGCR;
  }
  return values;
}

std::vector<TranscriptGrade> TranscriptGradesOf(int year, const GradeValueTable& values) {
  std::vector<TranscriptGrade> rows;
  for (std::int16_t number = 1; number < 300; ++number) {
    const auto& row = values[static_cast<std::size_t>(number % 100)];
    const float value = number < 100 ? row.Value : number < 200 ? row.RaisedValue : row.LoweredValue;
    rows.push_back({static_cast<std::int16_t>(year), number, row.Name, value, row.IsInGPA, row.IsCredit});
  }
  return rows;
}

Rc SqlFetchAll_Transcript_Base(SqlErrorList& e, std::vector<TranscriptBase>& rows) {
  return base::T.all(e, {.where = {"StuRefNum<>0", {}}}, rows);
}

Rc SqlSave_Transcript_Base(SqlErrorList& e, const TranscriptBase& record) {
  const bool empty = record == TranscriptBase{.StuRefNum = record.StuRefNum};
  return base::T.replace(e, OfStudent(record.StuRefNum), std::span(&record, empty ? 0 : 1));
}

Rc SqlFetchStudents_Transcript(SqlErrorList& e, std::span<const std::uint32_t> refs,
                               const std::function<void(const TranscriptLine&)>& line,
                               const std::function<void(const TranscriptBase&)>& record) {
  const Rc rc = lines::T.each(e, {.where = ofStudents(lines::T, refs), .order = "AutoSequenceID"}, line);
  return SqlSucceeded(rc) ? base::T.each(e, {.where = ofStudents(base::T, refs)}, record) : rc;
}

Rc SqlFetchFirst_Transcript_Carnegie(SqlErrorList& e, TranscriptCarnegie& settings) {
  const Rc rc = carnegie::T.one(e, {}, settings);
  return SqlIsNoData(rc) ? Rc{0} : rc;
}
Rc SqlWriteAll_Transcript_Carnegie(SqlErrorList& e, const TranscriptCarnegie& settings) {
  return carnegie::T.replace(e, {}, std::span(&settings, 1));
}
