#include <gtest/gtest.h>

#include <vector>

#include "sql/other_tables.h"
#include "sql/tables/Sql_Transcript.h"
#include "support/database.h"

namespace {
class TranscriptTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Transcript_Students, &names::Transcript_Courses, &names::Transcript_Grades,
                       &names::Transcript_Base, &names::Transcript_Carnegie});
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  std::vector<int> CoursesOf(const TranscriptLineQuery& query) {
    std::vector<TranscriptLine> found;
    EXPECT_EQ(SqlFetchLines_Transcript_Students(e, query, found), 0) << e.message;
    std::vector<int> courses;
    for (const auto& line : found) courses.push_back(line.CourseNum);
    return courses;
  }
  SqlErrorList e;
};
using Courses = std::vector<int>;
constexpr std::uint32_t ann = 4'000'000'000, bob = 7;

TEST_F(TranscriptTablesTest, FindsAndReplacesLines) {
  const auto line = [](std::uint32_t ref, std::int16_t course, std::int16_t year, std::int16_t level) {
    return TranscriptLine{
        .StuRefNum = ref, .CourseNum = course, .Year = year, .TermNumber = 2, .GradeNumber = 205, .GradeLevel = level};
  };
  std::vector lines{line(ann, 900, 2018, 12), line(ann, 101, 2018, 12), line(ann, 102, 2017, 8),
                    line(ann, 103, 2017, 13), line(bob, 5, 2018, 9)};
  lines[0].IsTransferGrade = true;
  lines[1].Comment = "AB";
  lines[1].InstitutionProviding = "0623\\'\"x";
  ASSERT_EQ(SqlInsert_Transcript_Students(e, lines), 0) << e.message;
  EXPECT_EQ(CoursesOf({}), (Courses{5, 101, 102, 103, 900}));
  EXPECT_EQ(CoursesOf({.stuRefNum = ann}), (Courses{101, 102, 103, 900}));
  EXPECT_EQ(CoursesOf({.lowestGradeLevel = 9, .highestGradeLevel = 12}), (Courses{5, 101, 900}));
  EXPECT_EQ(CoursesOf({.year = 2018}), (Courses{5, 101, 900}));
  std::vector<TranscriptLine> read;
  ASSERT_EQ(SqlFetchLines_Transcript_Students(e, {.stuRefNum = ann}, read), 0);
  EXPECT_EQ(read[0], lines[1]);

  SqlFault_EachStatement(
      [&] {
        return SqlWriteStudentsYear_Transcript_Students(e, std::vector{ann}, 2018,
                                                        std::vector{line(ann, 104, 2018, 12)}) == 0;
      },
      [&](int) {
        EXPECT_EQ(CoursesOf({.stuRefNum = ann, .year = 2018}), (Courses{101, 900}));
      });
  EXPECT_EQ(CoursesOf({.stuRefNum = ann}), (Courses{102, 103, 104, 900}));  // the transfer grade stays

  ASSERT_EQ(SqlInsert_Transcript_Students(e, std::vector{lines[2]}), 0);
  ASSERT_EQ(SqlUpdateGrade_Transcript_Students(e, lines[2], 1), 0) << e.message;
  ASSERT_EQ(SqlFetchLines_Transcript_Students(e, {.year = 2017}, read), 0);
  TranscriptLine changed = lines[2];
  changed.GradeNumber = 1;
  EXPECT_EQ(read, (std::vector{changed, lines[2], lines[3]}));

  ASSERT_EQ(SqlWriteStudent_Transcript_Students(e, ann, {}), 0);
  EXPECT_EQ(CoursesOf({}), (Courses{5}));
}

TEST_F(TranscriptTablesTest, ACourseKeepsTheCodesOfItsYear) {
  TranscriptCourse old{.CourseNum = 12,
                       .Year = 2009,
                       .CourseName = "ART",
                       .CourseWeight = 0.333,
                       .Divisor = 200,
                       .CourseArea = 4,
                       .CourseTitle = 12,
                       .AvailableCreditAndSequence = 10011,
                       .CourseDescription = 1001,
                       .SchoolingLevel = " ",
                       .ScedCourseLevel = "G"};
  auto recent = old;
  recent.Year = 2010;
  ASSERT_EQ(SqlSave_Transcript_Courses(e, std::vector{old, recent}), 0) << e.message;
  recent.CourseName = "DESIGN";
  auto added = recent;
  added.CourseNum = 999;
  SqlFault_EachStatement(
      [&] {
        return SqlSave_Transcript_Courses(e, std::vector{recent, added}) == 0;
      },
      [&](int) {
        TranscriptCourse read{.CourseNum = 5};
        EXPECT_EQ(SqlFetchByYearAndCourseNum_Transcript_Courses(e, 2010, 999, read), 100);
        EXPECT_EQ(read, TranscriptCourse{});
      });
  Run("INSERT INTO `000_Transcript_Courses` (CourseNum,Year) VALUES (0,2010),(1000,2010),(1200,2010)");

  old.AvailableCreditAndSequence = old.CourseDescription = 0;
  old.SchoolingLevel = old.ScedCourseLevel = "";
  recent.CourseArea = recent.CourseTitle = added.CourseArea = added.CourseTitle = 0;
  std::vector<TranscriptCourse> read;
  ASSERT_EQ(SqlFetchByYear_Transcript_Courses(e, 0, read), 0);
  EXPECT_EQ(read, (std::vector{old, recent, added}));
  ASSERT_EQ(SqlFetchByYear_Transcript_Courses(e, 2009, read), 0);
  EXPECT_EQ(read, std::vector{old});
}

TEST_F(TranscriptTablesTest, AGradeHasThreeValuesAndTheLatestName) {
  const std::vector<TranscriptGrade> rows{
      {2018, 5, "B", 3, true, true}, {2018, 105, "B+", 3.333, false, true}, {2017, 5, "C", 2, true, true}};
  ASSERT_EQ(SqlSave_Transcript_Grades(e, rows), 0) << e.message;
  std::vector<TranscriptGrade> read;
  ASSERT_EQ(SqlFetchByYear_Transcript_Grades(e, 2018, read), 0);
  ASSERT_EQ(read.size(), 2u);
  EXPECT_EQ(read[0].GradeName, "B ");
  EXPECT_EQ(read[1].GradeValue, 3.333);
  auto values = TranscriptGradeValues(read);
  EXPECT_EQ(values[5], (GradeValueRow{.Name = "B+", .Value = 3, .IsCredit = true, .RaisedValue = 3.333f}));
  EXPECT_EQ(values[6], (GradeValueRow{.IsCredit = true, .IsInGPA = true}));

  values[5].LoweredValue = 2.667f;
  ASSERT_EQ(SqlSave_Transcript_Grades(e, TranscriptGradesOf(2018, values)), 0) << e.message;
  ASSERT_EQ(SqlFetchByYear_Transcript_Grades(e, 2018, read), 0);
  EXPECT_EQ(read.size(), 299u);
  EXPECT_EQ(TranscriptGradeValues(read), values);
  ASSERT_EQ(SqlFetchByYear_Transcript_Grades(e, 2017, read), 0);
  EXPECT_EQ(read.size(), 1u);
}

TEST_F(TranscriptTablesTest, AnEmptyBaseHasNoRow) {
  const TranscriptBase base{
      .StuRefNum = ann, .CreditsEarned = 1.235, .GradePoints = 123456.75, .BaseComment = "O'Neil\\"};
  std::vector<TranscriptBase> all;
  ASSERT_EQ(SqlSave_Transcript_Base(e, base), 0) << e.message;
  SqlFault_EachStatement([&] { return SqlSave_Transcript_Base(e, {.StuRefNum = ann}) == 0; },
                         [&](int) {
                           EXPECT_EQ(SqlFetchAll_Transcript_Base(e, all), 0);
                           EXPECT_EQ(all, std::vector{base});
                         });
  ASSERT_EQ(SqlFetchAll_Transcript_Base(e, all), 0);
  EXPECT_TRUE(all.empty());
}

TEST_F(TranscriptTablesTest, ExchangeSettingsAreOneRow) {
  const TranscriptCarnegie mine{{"W", "", "'", "4", "5"}, 0.5};
  TranscriptCarnegie read = mine;
  ASSERT_EQ(SqlFetchFirst_Transcript_Carnegie(e, read), 0);
  EXPECT_EQ(read, mine);
  ASSERT_EQ(SqlWriteAll_Transcript_Carnegie(e, mine), 0) << e.message;
  SqlFault_EachStatement([&] { return SqlWriteAll_Transcript_Carnegie(e, {}) == 0; },
                         [&](int) {
                           EXPECT_EQ(SqlFetchFirst_Transcript_Carnegie(e, read), 0);
                           EXPECT_EQ(read, mine);
                         });
}

TEST_F(TranscriptTablesTest, ReadsAnotherBuildingsTranscripts) {
  ASSERT_EQ(SqlInsert_Transcript_Students(e, std::vector{TranscriptLine{.StuRefNum = bob, .CourseNum = 1}}), 0);
  TestDatabase_Open(SqlSecondConnection);
  {
    const OtherTables second(2017, 42, SqlSecondConnection);
    TestDatabase_Make({&names::Transcript_Students});
    EXPECT_EQ(CoursesOf({}), Courses{});
  }
  SqlSecondConnection.close();
  EXPECT_EQ(CoursesOf({}), Courses{1});
}
}  // namespace
