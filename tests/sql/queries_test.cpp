#include "sql/queries.h"

#include <gtest/gtest.h>

#include "sql/ensure.h"
#include "sql/tables/Sql_DatabaseVersion.h"
#include "sql/tables/Sql_LockStatus.h"
#include "sql/tables/Sql_ReportSettings.h"
#include "sql/tables/Sql_SequenceNumbers.h"
#include "sql/tables/Sql_Students.h"
#include "support/database.h"
#include "support/fixed_clock.h"

namespace {
class QueriesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
  }
  void Run(std::string_view text) { ASSERT_EQ(SqlExecDefault(e, text), 0) << e.message; }
  SqlErrorList e;
};

TEST_F(QueriesTest, AnswersShortQuestions) {
  Run("DROP TABLE IF EXISTS Counted, CountedX");
  Run("CREATE TABLE CountedX (ID int)");
  EXPECT_FALSE(TableExists("Counted_"));
  EXPECT_FALSE(TableExists("Counted"));
  Run("CREATE TABLE Counted (ID int AUTO_INCREMENT PRIMARY KEY, Name text)");
  EXPECT_TRUE(TableExists("counted"));
  bool yes = true;
  EXPECT_TRUE(TableHasRows("Counted", yes));
  EXPECT_FALSE(yes);
  EXPECT_FALSE(TableHasRows("NoSuchTable", yes));

  std::uint32_t key = 0;
  EXPECT_EQ(SqlGetNextKey(e, key, "Counted", "ID"), 0);
  EXPECT_EQ(key, 1u);
  EXPECT_EQ(SqlExecDefault(e, "INSERT INTO Counted (ID,Name) VALUES (7,?)", std::array{Arg("O'Brien")}), 0);
  Run("INSERT INTO Counted (Name) VALUES ('x')");
  EXPECT_EQ(SqlKeyExists(e, {"Counted", "ID", 7}, yes), 0);
  EXPECT_TRUE(yes);
  EXPECT_EQ(SqlDeleteByKey(e, {"Counted", "ID", 7}), 0);
  std::int32_t rows = 0;
  EXPECT_EQ(SqlCountRows(e, "Counted", rows), 0);
  EXPECT_EQ(rows, 1);
}

TEST_F(QueriesTest, CopiesATableUnderTheNameOfTheMoment) {
  const FixedClock clock({2018, 3, 27, 14, 23, 5});
  Run("DROP TABLE IF EXISTS Risky, Risky_180327_142305, Risky_180327_142306");
  Run("CREATE TABLE Risky SELECT 5 AS ID");
  EXPECT_EQ(SqlBackupTable(e, "Risky"), 0) << e.message;
  EXPECT_EQ(SqlBackupTable(e, "Risky"), 0);  // within the same second
  EXPECT_TRUE(TableExists("Risky_180327_142306"));
  EXPECT_EQ(SqlExecDefault(e, BuildInsertSelectAll("Risky", "Risky_180327_142305")), 0);
  std::int32_t rows = 0;
  EXPECT_EQ(SqlCountRows(e, "Risky_180327_142305", rows), 0);
  EXPECT_EQ(rows, 2);
}

TEST_F(QueriesTest, KeepsReportSettingsByKindAndBuilding) {
  TestDatabase_Make({&names::ReportSettings});
  const std::string text = "Lists\t1\r" + std::string(70'000, '\xE9') + "\\'";
  const auto save = [&](const char* name, int kind, int building, std::string content) {
    EXPECT_EQ(ReportSettingsRow::table().save(e, {name, ReportSettingsTypeText(kind, building), content}), 0);
  };
  save("Ann's list", 1, 5, "old");
  save("Ann's list", 1, 5, text);
  save("marss", 3, 5, "");
  save("card 5", 4, 5, "");
  save("card 6", 4, 6, "");
  std::string read;
  EXPECT_EQ(SqlFetchText_ReportSettings(e, "Ann's list", read), 0);
  EXPECT_EQ(read, text);
  EXPECT_EQ(SqlFetchText_ReportSettings(e, "none", read), 100);
  const struct { int kind, building, rows; } cases[] = {{1, 5, 1}, {1, -1, 2}, {4, 5, 1}, {4, -1, 2}, {4, 7, 0}};
  for (const auto& c : cases) {
    std::int32_t rows = 0;
    EXPECT_EQ(ReportSettingsRow::table().count(e, ReportSettingsRow::ofKind(c.kind, c.building), rows), 0);
    EXPECT_EQ(rows, c.rows) << c.kind << " " << c.building;
  }
}

TEST_F(QueriesTest, ReadsVersionsAndCountsFilesOn) {
  TestDatabase_Make({&names::DatabaseVersion, &names::SequenceNumbers});
  Run("INSERT INTO DatabaseVersion VALUES ('2017',1,1),('ALL',2,0)");
  DatabaseVersion year, all;
  EXPECT_EQ(SqlFetchByYear_DatabaseVersion(e, year, 2017), 0);
  EXPECT_EQ(SqlFetchByYear_DatabaseVersion(e, all, 9999), 0);
  EXPECT_EQ(all.Year, 9999);
  EXPECT_TRUE(DatabaseVersionNewer(all, year));
  EXPECT_FALSE(DatabaseVersionNewer(year, {.MajorVersion = 1, .MinorVersion = 5}));
  EXPECT_EQ(SqlFetchByYear_DatabaseVersion(e, all, 2016), 100);

  std::int32_t number = -1;
  EXPECT_EQ(SqlGetValue_SequenceNumbers(e, number, SequenceNumber::WSN_Loc, false), 0);
  EXPECT_EQ(number, 0);
  EXPECT_EQ(SqlSetValue_SequenceNumbers(e, 18, SequenceNumber::WSN_Loc), 0);
  EXPECT_EQ(SqlGetValue_SequenceNumbers(e, number, SequenceNumber::WSN_Loc, false), 0);
  EXPECT_EQ(number, 18);
  EXPECT_EQ(SqlGetValue_SequenceNumbers(e, number, SequenceNumber::ISES_ISL, false), 0);
  EXPECT_EQ(number, 0);
}

TEST_F(QueriesTest, KnowsWhichYearsExist) {
  TestDatabase_Make({&names::Students});
  EXPECT_TRUE(YearTablesExist(2017));
  EXPECT_FALSE(YearTablesExist(2015));
}
}  // namespace
