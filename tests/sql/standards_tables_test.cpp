#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <vector>

#include "sql/tables/Sql_Incoming.h"
#include "sql/tables/Sql_SB.h"
#include "sql/tables/Sql_Standards.h"
#include "sql/tables/Sql_Students.h"
#include "support/database.h"

namespace {
constexpr std::uint32_t ann = 4'000'000'000, bob = 7;
const Seconds1904 january = Date_RecordToSeconds({2018, 1, 15});

class StandardsTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Students, &names::Standards_Basic, &names::Standards_High, &names::Standards_Narratives,
                       &names::Standards_Courses, &names::SB_SubjectAreas, &names::SB_Standards,
                       &names::SB_StandardInstances, &names::SB_BenchmarkGroups, &names::SB_Benchmarks,
                       &names::SB_BenchmarkInstances, &names::SB_ResultDefs, &names::SB_StandardResults,
                       &names::SB_StandardResultsCalculated, &names::SB_BenchmarkResults,
                       &names::SB_BenchmarkResultsCalculated, &names::IncomingGrades,
                       &names::IncomingStandardsAndBenchmarks, &names::IncomingStandardsMN});
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  std::vector<SBDefinition> All(SBKind kind) {
    std::vector<SBDefinition> found;
    EXPECT_EQ(SqlFetchAll_SB(e, kind, found), 0) << e.message;
    return found;
  }
  std::vector<SBResult> Results(std::uint32_t ref) {
    std::vector<SBResult> found;
    const auto take = [&](const SBResult& result) { found.push_back(result); };
    EXPECT_EQ(SqlEachResultOfStudents_SB(e, std::array{ref}, take), 0) << e.message;
    return found;
  }
  SqlErrorList e;
};

TEST_F(StandardsTablesTest, OnlyMcaRowsHaveLevels) {
  const StandardsBasicRow mca{.StuRefNum = ann,
                              .RecordType = 3,
                              .BasicTest = 'M',
                              .BasicResult = 200,
                              .TestDate = january,
                              .TestScore = 450,
                              .GradeLevel = 4,
                              .ProfLevel = 3,
                              .TestName = "MCA O'Neil"};
  auto bst = mca;
  bst.RecordType = 2;
  ASSERT_EQ(SqlInsert_Standards_Basic(e, std::vector{mca, bst}), 0) << e.message;
  bst.GradeLevel = bst.ProfLevel = 0;
  std::vector<StandardsBasicRow> read;
  ASSERT_EQ(SqlFetchByStuRefNum_Standards_Basic(e, ann, read), 0);
  EXPECT_EQ(read, (std::vector{mca, bst}));

  SqlFault_EachStatement([&] { return SqlWriteRecordType_Standards_Basic(e, ann, 2, {}) == 0; },
                         [&](int) {
                           ASSERT_EQ(SqlFetchAll_Standards_Basic(e, read), 0);
                           EXPECT_EQ(read.size(), 2u);
                         });
  auto better = mca;
  better.TestScore = 451;
  ASSERT_EQ(SqlUpdate_Standards_Basic(e, better), 0) << e.message;
  ASSERT_EQ(SqlFetchAll_Standards_Basic(e, read), 0);
  EXPECT_EQ(read, std::vector{better});
  better.TestDate = 0;  // another day
  EXPECT_EQ(SqlUpdate_Standards_Basic(e, better), 100);
}

TEST_F(StandardsTablesTest, ReplacesOneStudentsHighStandards) {
  const auto row = [](const char* number, std::uint8_t result) {
    return StandardsHighRow{.StuRefNum = ann,
                            .HighStandardNum = number,
                            .Result = result,
                            .CourseNum = -1,
                            .Status = 'Y',
                            .CourseYear = 2018};
  };
  ASSERT_EQ(SqlInsert_Standards_High(e, std::vector{row("0501", 0), row("0102", 3), row("0501", 4)}), 0) << e.message;
  ASSERT_EQ(SqlInsert_Standards_High(e, std::vector{StandardsHighRow{.StuRefNum = bob, .HighStandardNum = "0501"}}), 0);
  ASSERT_EQ(SqlDeleteByStuRefNumAndHighStandardNum_Standards_High(e, ann, "0501", 0), 0);
  std::vector<StandardsHighRow> read;
  ASSERT_EQ(SqlFetchByStuRefNum_Standards_High(e, ann, read), 0);
  EXPECT_EQ(read, (std::vector{row("0102", 3), row("0501", 4)}));
  SqlFault_EachStatement([&] { return SqlWriteStudent_Standards_High(e, ann, std::vector{row("9", 9)}) == 0; },
                         [&](int) {
                           ASSERT_EQ(SqlFetchAll_Standards_High(e, read), 0);
                           EXPECT_EQ(read.size(), 3u);
                         });
  ASSERT_EQ(SqlFetchAll_Standards_High(e, read), 0);
  EXPECT_EQ(read.size(), 2u);
}

TEST_F(StandardsTablesTest, KeepsNarrativesCoursesAndYears) {
  const StandardsNarrativeRec text{ann, std::string(299, 'n') + "'"};
  StandardsNarrativeRec read;
  ASSERT_EQ(SqlWriteStudent_Standards_Narratives(e, text), 0) << e.message;
  SqlFault_EachStatement([&] { return SqlWriteStudent_Standards_Narratives(e, {.StuRefNum = ann}) == 0; },
                         [&](int) {
                           EXPECT_EQ(SqlFetchByStuRefNum_Standards_Narratives(e, ann, read), 0);
                           EXPECT_EQ(read, text);
                         });
  ASSERT_EQ(SqlFetchByStuRefNum_Standards_Narratives(e, ann, read), 0);
  EXPECT_EQ(read, StandardsNarrativeRec{});

  const auto teach = [&](const char* standard, std::vector<std::int16_t> courses) {
    return SqlWriteStandard_Standards_Courses(e, 2017, standard, courses);
  };
  ASSERT_EQ(teach("0501", {12, 5}), 0) << e.message;
  ASSERT_EQ(teach("0102", {12}), 0);
  ASSERT_EQ(teach("0501", {12, 599}), 0);
  EXPECT_LT(teach("0102", {5, 5}), 0);  // a duplicate: nothing changes
  std::vector<StandardOfCourse> courses;
  ASSERT_EQ(SqlFetchByTheYear_Standards_Courses(e, 2017, courses), 0);
  EXPECT_EQ(courses, (std::vector<StandardOfCourse>{{12, "0102"}, {12, "0501"}, {599, "0501"}}));

  Run("INSERT INTO `1718_Students` (QELRecordNumber,StuRefNum,LastName) VALUES (1,4000000000,'Ann'),(2,7,'Bob')");
  std::int16_t year = 5;
  ASSERT_EQ(SqlSetStudentGSY_Standards_Basic(e, ann, 2021), 0) << e.message;
  ASSERT_EQ(SqlGetStudentGSY_Standards_Basic(e, 99, year), 0);
  EXPECT_EQ(year, 0);
  ASSERT_EQ(SqlGetStudentGSY_Standards_Basic(e, ann, year), 0);
  EXPECT_EQ(year, 2021);
  std::unordered_map<std::uint32_t, std::int16_t> years;
  ASSERT_EQ(SqlFetchAllGSY_Standards_Basic(e, years), 0);
  EXPECT_EQ(years, (std::unordered_map<std::uint32_t, std::int16_t>{{ann, 2021}, {bob, 0}}));
}

TEST_F(StandardsTablesTest, WritingUnderOneParentLeavesTheOthers) {
  const std::string hostile = "'>'-1";  // an ID that once matched every area
  const SBDefinition mine{.key = {.area = hostile, .symbol = "A"}, .text = "Advanced", .cutoff = 90},
      low{.key = {.area = hostile, .symbol = "B"}, .cutoff = 0},
      other{.key = {.area = "MA", .symbol = "A"}, .cutoff = -1};
  ASSERT_EQ(SqlWriteByParent_SB(e, SBKind::ResultDef, other.key, std::vector{other}), 0) << e.message;
  ASSERT_EQ(SqlWriteByParent_SB(e, SBKind::ResultDef, mine.key, std::vector{low, mine}), 0) << e.message;
  EXPECT_EQ(All(SBKind::ResultDef), (std::vector{mine, low, other}));  // the highest cutoff first
  SqlFault_EachStatement([&] { return SqlWriteByParent_SB(e, SBKind::ResultDef, mine.key, {}) == 0; },
                         [&](int) { EXPECT_EQ(All(SBKind::ResultDef).size(), 3u); });
  EXPECT_EQ(All(SBKind::ResultDef), std::vector{other});

  const auto instance = [](const char* standard) {
    return SBDefinition{.key = {.area = "MA", .standard = standard, .instance = "G007"}, .text = std::string(255, 't')};
  };
  const auto upper = instance("A1"), lower = instance("a1");
  for (const auto& d : {upper, lower}) {
    ASSERT_EQ(SqlWriteByParent_SB(e, SBKind::StandardInstance, d.key, std::vector{d}), 0) << e.message;
    ASSERT_EQ(SqlWriteByParent_SB(e, SBKind::StandardInstance, d.key, std::vector{d}), 0) << e.message;
  }
  ASSERT_EQ(SqlWriteByParent_SB(e, SBKind::StandardInstance, upper.key, {}), 0);
  EXPECT_EQ(All(SBKind::StandardInstance), std::vector{lower});

  Run("INSERT INTO `000_1718_SB_SubjectAreas` VALUES ('MA',REPEAT('n',36))");
  EXPECT_EQ(All(SBKind::SubjectArea)[0].text.str(), std::string(35, 'n'));
}

// Two results for a standard and two for a benchmark: one as a symbol and one as a percentage.
std::vector<SBResult> resultsOf(std::uint32_t ref) {
  SBResult benchmark{
      .key = {.area = "MA", .standard = "S1", .group = "G", .benchmark = "B1", .instance = "G007", .symbol = "A"},
      .teacher = "O'Neil",
      .comment = "c",
      .term = "S1",
      .gradeLevel = 7,
      .year = 17,
      .date = january,
      .stuRefNum = ref};
  SBResult standard = benchmark;
  standard.key.group = standard.key.benchmark = "";
  standard.standard = true;
  auto benchmarkPercent = benchmark, standardPercent = standard;
  for (auto* r : {&benchmarkPercent, &standardPercent}) {
    r->key.symbol = "";
    r->percent = 895;
    r->calculated = true;
  }
  return {benchmark, standard, benchmarkPercent, standardPercent};
}

TEST_F(StandardsTablesTest, AResultStandsInTheTableOfItsKind) {
  const auto anns = resultsOf(ann), bobs = resultsOf(bob);
  ASSERT_EQ(SqlInsertResults_SB(e, anns), 0) << e.message;
  ASSERT_EQ(SqlInsertResults_SB(e, bobs), 0) << e.message;
  EXPECT_EQ(Results(ann), anns);
  SqlFault_EachStatement([&] { return SqlWriteStudent_SB(e, ann, std::vector{anns[2]}, anns) == 0; },
                         [&](int) { EXPECT_EQ(Results(ann), anns); });
  EXPECT_EQ(Results(ann), std::vector{anns[2]});

  auto otherGrade = bobs[1];
  otherGrade.gradeLevel = 8;
  ASSERT_EQ(SqlDeleteOneStudentResult_SB(e, otherGrade), 0);
  EXPECT_EQ(Results(bob), bobs);
  SqlFault_EachStatement([&] { return SqlDeleteOneStudentResult_SB(e, bobs[1]) == 0; },
                         [&](int) { EXPECT_EQ(Results(bob), bobs); });
  EXPECT_EQ(Results(bob), (std::vector{bobs[0], bobs[2]}));
}

TEST_F(StandardsTablesTest, FindsWhatNamesADefinition) {
  const SBKey mine{.area = "MA", .standard = "S1", .group = "G", .benchmark = "B1", .instance = "G007", .symbol = "A"};
  auto elsewhere = mine;
  elsewhere.area = "SC";
  for (const auto kind : {SBKind::SubjectArea, SBKind::Standard, SBKind::StandardInstance, SBKind::BenchmarkGroup,
                          SBKind::Benchmark, SBKind::BenchmarkInstance, SBKind::ResultDef})
    ASSERT_EQ(SqlWriteByParent_SB(e, kind, mine, std::vector{SBDefinition{.key = mine}}), 0) << e.message;
  ASSERT_EQ(SqlWriteByParent_SB(e, SBKind::Benchmark, elsewhere, std::vector{SBDefinition{.key = elsewhere}}), 0);
  ASSERT_EQ(SqlInsertResults_SB(e, resultsOf(ann)), 0);
  struct {
    SBKind kind;
    int definitions, results;
  } const cases[] = {{SBKind::SubjectArea, 5, 4},    {SBKind::Standard, 3, 4},  {SBKind::StandardInstance, 0, 2},
                     {SBKind::BenchmarkGroup, 3, 2}, {SBKind::Benchmark, 1, 2}, {SBKind::BenchmarkInstance, 0, 2},
                     {SBKind::ResultDef, 0, 2}};
  SBDependantRows found;
  for (const auto& c : cases) {
    ASSERT_EQ(SqlCountDependants_SB(e, c.kind, mine, found), 0) << e.message;
    EXPECT_EQ(found.definitions, c.definitions) << static_cast<int>(c.kind);
    EXPECT_EQ(found.results, c.results) << static_cast<int>(c.kind);
    std::vector<SBDefinition> named;
    ASSERT_EQ(SqlFetchNamed_SB(e, c.kind, named), 0) << e.message;
    ASSERT_EQ(named.size(), 1u) << static_cast<int>(c.kind);
    EXPECT_NE(named[0].key.area, "SC");
  }
  SqlFault_EachStatement([&] { return SqlDeleteDependants_SB(e, SBKind::BenchmarkGroup, mine) == 0; },
                         [&](int) {
                           EXPECT_EQ(All(SBKind::Benchmark).size(), 2u);
                           EXPECT_EQ(Results(ann).size(), 4u);
                         });
  EXPECT_TRUE(All(SBKind::Benchmark).empty());  // in both areas
  EXPECT_EQ(Results(ann).size(), 2u);
  EXPECT_EQ(All(SBKind::Standard).size(), 1u);
}

TEST_F(StandardsTablesTest, RemovesOnlyIncomingRowsThatWereRead) {
  Run("INSERT INTO IncomingGrades "
      "(Year,Building,TeacherNumber,TeacherName,StuRefNum,SectionID,Midterm_SubTermGrade1,Final_YearGrade,"
      "IsStillInThisClass) VALUES "
      "(2017,3,5,'Smith',4000000000,300,'A','B+C',1),(2017,3,5,NULL,7,NULL,NULL,NULL,0),(2017,3,6,'',7,0,'','',0),"
      "(2017,4,5,'',7,0,'','',0),(2016,3,5,'',7,0,'','',0)");
  std::int32_t teachers = 0;
  ASSERT_EQ(SqlCountTeachers_Incoming(e, names::IncomingGrades, 2017, 3, teachers), 0) << e.message;
  EXPECT_EQ(teachers, 2);
  const IncomingTeacherKey smith{2017, 3, 5};
  const AllOrNothing posting;
  std::vector<IncomingGradeRow> grades;
  ASSERT_EQ(ReadByTeacher_Incoming(e, smith, grades), 0) << e.message;
  ASSERT_EQ(grades.size(), 2u);
  EXPECT_EQ(grades[0].StuRefNum, ann);
  EXPECT_EQ(grades[0].SectionID, 300);
  EXPECT_EQ(grades[0].Midterm[0], "A");
  EXPECT_EQ(grades[0].Final[5], "B+");
  EXPECT_EQ(grades[1].TeacherName, "");  // nothing left over from the row before

  Run("INSERT INTO IncomingGrades (Year,Building,TeacherNumber) VALUES (2017,3,5)");  // sent in the meantime
  EXPECT_EQ(SqlDeleteTeacher_Incoming(e, names::IncomingGrades, smith, grades.size()), -1);
  ASSERT_EQ(ReadByTeacher_Incoming(e, smith, grades), 0);
  EXPECT_EQ(grades.size(), 3u);
  ASSERT_EQ(SqlDeleteTeacher_Incoming(e, names::IncomingGrades, smith, grades.size()), 0) << e.message;
  ASSERT_EQ(ReadByTeacher_Incoming(e, smith, grades), 0);
  EXPECT_TRUE(grades.empty());

  Run("INSERT INTO IncomingStandardsAndBenchmarks (Year,Building,TeacherNumber,StandardID,Date,IsCalculated) VALUES "
      "(2017,3,5,'a1','2018-01-15',1)");
  std::vector<IncomingSBResultRow> results;
  ASSERT_EQ(ReadByTeacher_Incoming(e, smith, results), 0) << e.message;
  EXPECT_EQ(results.at(0).Date, january);
  Run("INSERT INTO IncomingStandardsMN (Year,Building,TeacherNumber,Status,Date) VALUES (2017,3,5,'Y','0000-00-00')");
  std::vector<IncomingHighStandardRow> high;
  ASSERT_EQ(ReadByTeacher_Incoming(e, smith, high), 0) << e.message;
  EXPECT_EQ(high.at(0).Status, 'Y');
  EXPECT_EQ(high[0].Date, 0u);
}
}  // namespace
