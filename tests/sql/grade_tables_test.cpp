#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "sql/locks.h"
#include "sql/tables/Sql_DefinitionTexts.h"
#include "sql/tables/Sql_SysInfo_Grades.h"
#include "sql/tables/Sql_Templates.h"
#include "sql/tables/Sql_TestScores.h"
#include "support/database.h"

namespace {
class GradeTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make({&names::SysInfo_GradeValues, &names::SysInfo_Comments, &names::SysInfo_StudyData,
                       &names::SysInfo_ReportCardFormattingOptions,
                       &names::SysInfo_ReportCardFormattingOptionsHeaderSeries, &names::ReportCardMessagesForEveryone,
                       &names::ReportCardMessagesForAGrade, &names::Prerequisites, &names::CreditRequirements,
                       &names::GraduationRequirements, &names::TestScores, &names::Templates_ReportCardForms,
                       &names::Templates_StudentInfoForms});
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  SqlErrorList e;
};

// A building's settings are replaced completely or not at all.
template <class Data>
void ExpectKept(SqlErrorList& e, Rc (*write)(SqlErrorList&, const Data&), Rc (*read)(SqlErrorList&, Data&),
                const Data& kept, const Data& next) {
  const auto stored = [&] {
    Data data{};
    EXPECT_EQ(read(e, data), 0) << e.message;
    return data;
  };
  EXPECT_EQ(stored(), Data{});  // from an empty table
  ASSERT_EQ(write(e, kept), 0) << e.message;
  EXPECT_EQ(stored(), kept);
  SqlFault_EachStatement([&] { return write(e, next) == 0; }, [&](int) { EXPECT_EQ(stored(), kept); });
  EXPECT_EQ(stored(), next);
}

TEST_F(GradeTablesTest, SettingsAreReplacedWholeOrNotAtAll) {
  GradeValueTable grades;
  grades[2] = {.Name = "A ", .Value = 4, .IsCredit = true, .RaisedValue = 4.333f, .LoweredValue = -1};
  grades[99].Name = "'\\";
  ExpectKept(e, SqlWriteAll_SysInfo_GradeValues, LoadFileIntoMem_SysInfo_GradeValues, grades, {});
  StudentCommentTexts comments;
  comments[1] = "O'Neil \\ \"good\"";
  comments[99] = std::string(32, 'x');
  ExpectKept(e, SqlWriteAll_SysInfo_Comments, SqlLoadAll_SysInfo_Comments, comments, {});
  const ReportCardFormatOptions options{true, -1, 9, 300, false, true};
  ExpectKept(e, SqlWriteAll_SysInfo_RCFormatOptions, SqlFetchAll_SysInfo_RCFormatOptions, options, {});
  ReportCardHeaderSeries headers;
  headers[0][0] = "Q1";
  headers[2][13] = "Yr";
  ExpectKept(e, SqlWriteAll_SysInfo_RCFormatOptionsHeaders, SqlFetchByLineNumber_SysInfo_RCFormatOptionsHeaders,
             headers, {});
  ReportCardMessagesRec messages{.forEveryone = {true, "Happy summer!"}};
  messages.forAGrade[12] = {true, std::string(81, 'g')};
  ExpectKept(e, SqlWriteAll_ReportCardMessages, SqlFetchAll_ReportCardMessages, messages, {});
  StudyHallGrid study{};
  study[12][3][11][8] = 255;
  study[0][0][0][0] = 1;
  ExpectKept(e, SqlWriteAll_SysInfo_StudyData, SqlLoadAll_SysInfo_StudyData, study, {});
}

TEST_F(GradeTablesTest, AGradeValueTooLargeLosesNothing) {
  GradeValueTable grades, read;
  grades[5] = {.Name = "B ", .Value = 3};
  ASSERT_EQ(SqlWriteAll_SysInfo_GradeValues(e, grades), 0);
  AllOrNothing writing;
  ASSERT_EQ(SqlLockAllRows(e, names::SysInfo_GradeValues), 0);
  auto typed = grades;
  typed[50].Value = 1000;  // the column holds three digits
  EXPECT_LT(SqlWriteAll_SysInfo_GradeValues(e, typed), 0);
  EXPECT_TRUE(SqlDefaultConnection.inTransaction);  // and the caller's rows stay locked
  ASSERT_EQ(writing.commit(e), 0);
  ASSERT_EQ(LoadFileIntoMem_SysInfo_GradeValues(e, read), 0);
  EXPECT_EQ(read, grades);
}

TEST_F(GradeTablesTest, RowsOfOtherProgramsNeedAPlace) {
  Run("INSERT INTO `000_1718_SysInfo_GradeValues` (LineNumber,Name) VALUES (100,'x'),(-1,'x'),(7,'C'),(8,NULL)");
  Run("INSERT INTO `000_1718_SysInfo_Comments` VALUES (100,'x'),(-1,'x'),(0,'zero')");
  Run("INSERT INTO `000_1718_SysInfo_StudyData` VALUES (13,0,0,0,5),(0,4,0,0,5),(0,0,12,0,5),(0,0,0,9,5),(1,1,1,1,-5)");
  Run("INSERT INTO `000_1718_ReportCardMessagesForAGrade` VALUES (13,1,'x'),(-1,1,'x')");
  GradeValueTable grades, named;
  grades[9].Name = named[9].Name = "D ";  // has no row
  named[7].Name = "C ";
  ASSERT_EQ(LoadFileIntoMem_SysInfo_GradeValues(e, grades), 0);
  EXPECT_EQ(grades, named);
  StudentCommentTexts comments;
  ASSERT_EQ(SqlLoadAll_SysInfo_Comments(e, comments), 0);
  EXPECT_EQ(comments[0], "zero");
  StudyHallGrid study{};
  ASSERT_EQ(SqlLoadAll_SysInfo_StudyData(e, study), 0);
  EXPECT_EQ(study, StudyHallGrid{});
  ReportCardMessagesRec messages;
  ASSERT_EQ(SqlFetchAll_ReportCardMessages(e, messages), 0);
  EXPECT_EQ(messages, ReportCardMessagesRec{});
}

TEST_F(GradeTablesTest, KeepsDefinitionTextsWhole) {
  const std::string quotes = std::string(100'000, '\'') + '\0' + "\\\r\xE9";
  std::string text = "x";
  EXPECT_EQ(SqlFetch_Prerequisites(e, text), 100);
  EXPECT_EQ(text, "");
  for (const auto& written : {std::string("first"), quotes}) {
    ASSERT_EQ(SqlUpdate_Prerequisites(e, written), 0) << e.message;
    ASSERT_EQ(SqlUpdate_CreditRequirements(e, written), 0) << e.message;
  }
  ASSERT_EQ(SqlFetch_Prerequisites(e, text), 0);
  EXPECT_EQ(text, quotes);
  ASSERT_EQ(SqlFetch_CreditRequirements(e, text), 0);
  EXPECT_EQ(text, quotes);

  ASSERT_EQ(SqlSave_GraduationRequirements(e, 2021, "1\t2\r"), 0) << e.message;
  ASSERT_EQ(SqlSave_GraduationRequirements(e, 2022, "3"), 0);
  SqlFault_EachStatement([&] { return SqlSave_GraduationRequirements(e, 2022, "4") == 0; },
                         [&](int) {
                           EXPECT_EQ(SqlFetch_GraduationRequirements(e, 2022, text), 0);
                           EXPECT_EQ(text, "3");
                         });
  EXPECT_EQ(SqlFetch_GraduationRequirements(e, 2021, text), 0);
  EXPECT_EQ(text, "1\t2\r");
  EXPECT_EQ(SqlFetch_GraduationRequirements(e, 2023, text), 100);
  EXPECT_EQ(text, "");
}

TEST_F(GradeTablesTest, ReplacesOneStudentsTestScores) {
  const TestScoreRec act{.StuRefNum = 4'000'000'000,
                         .Date = Date_RecordToSeconds({2018, 1, 15}),
                         .IsUsed = true,
                         .Test = "12345678",
                         .Grade = "11",
                         .Score = "36",
                         .ScoreType = 255,
                         .TestScoresComment = "O'Neil"};
  auto dropped = act;
  dropped.IsUsed = false;
  const std::vector scores{act, dropped, act};  // the same score twice is two rows
  ASSERT_EQ(SqlWriteStudent_TestScores(e, act.StuRefNum, scores), 0) << e.message;
  Run("INSERT INTO TestScores (StuRefNum,Date,ScoreType) VALUES (5,NULL,300),(5,'0000-00-00',-1),(6,'2018-01-15',200)");
  std::vector<TestScoreRec> read;
  SqlFault_EachStatement([&] { return SqlWriteStudent_TestScores(e, act.StuRefNum, std::vector{act}) == 0; },
                         [&](int) {
                           EXPECT_EQ(SqlFetchByStuRefNum_TestScores(e, act.StuRefNum, read), 0);
                           EXPECT_EQ(read, (std::vector{act, act}));
                         });
  ASSERT_EQ(SqlFetchAll_TestScores(e, read), 0);
  const std::vector<TestScoreRec> all{
      {.StuRefNum = 5}, {.StuRefNum = 5}, {.StuRefNum = 6, .Date = act.Date, .ScoreType = 200}, act};
  EXPECT_EQ(read, all);
}

TEST_F(GradeTablesTest, AFormBelongsToTheBuildingThatSavedItLast) {
  const auto table = TemplateTable::StudentInfoForms;
  const auto formsOf = [&](std::int32_t building) {
    std::vector<TemplateName> found;
    EXPECT_EQ(SqlFetchByBuilding_Templates(e, table, building, found), 0) << e.message;
    std::string list;
    for (const auto& form : found) list += form.Name.str() + ";";
    return list;
  };
  const std::string longName(120, 'n'), name = "O'Neil Form";
  ASSERT_EQ(SqlSave_Templates(e, table, {name, 2}, "<old/>"), 0) << e.message;
  ASSERT_EQ(SqlSave_Templates(e, table, {longName, 0}, "<long/>"), 0) << e.message;
  EXPECT_EQ(formsOf(2), name + ";");
  ASSERT_EQ(SqlSave_Templates(e, table, {name, 5}, "<new \xE9/>"), 0);
  EXPECT_EQ(formsOf(2), "");
  EXPECT_EQ(formsOf(0), std::string(99, 'n') + ";");

  std::string content;
  ASSERT_EQ(SqlFetchByName_Templates(e, table, name, content), 0);
  EXPECT_EQ(content, "<new \xE9/>");
  ASSERT_EQ(SqlFetchByName_Templates(e, table, longName, content), 0);
  EXPECT_EQ(content, "<long/>");
  std::int32_t building = 0;
  EXPECT_EQ(SqlFetchBuilding_Templates(e, TemplateTable::ReportCardForms, name, building), 100);
  EXPECT_LT(SqlSave_Templates(e, table, {name, 2}, "<third/>", false), 0);
  ASSERT_EQ(SqlFetchBuilding_Templates(e, table, name, building), 0);
  EXPECT_EQ(building, 5);
  ASSERT_EQ(SqlDelete_Templates(e, table, name), 0);
  EXPECT_EQ(SqlFetchByName_Templates(e, table, name, content), 100);
  EXPECT_EQ(formsOf(-1), std::string(99, 'n') + ";");
}
}  // namespace
