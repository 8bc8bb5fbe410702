#include "session/ensure_tables.h"

#include <gtest/gtest.h>

#include "session/admin_info.h"
#include "session/rights.h"
#include "sql/ensure.h"
#include "sql/tables/Sql_LockTables.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
class EnsureTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    BuildingTable = {};
    BuildingTable[1] = {"High School", "5", "001"};
    BuildingTable[2] = {"Closed School", "7", "002"};
    BuildingTable[3] = {"Middle School", "12", "003"};
    BuildingCount = 4;
    BuildingSelectedFlags = {0, 1, 0, 1};
    CurrentSchoolYear = 2017;
    RegisterTableNames(2017);
    for (const int building : {0, 12, 5}) {
      RegisterSysInfoTables(building, 2017);
      TestDatabase_Make({&names::SysInfo_AdminInfo, &names::SysInfo_DaysCycle});
      Remember({});
    }
    CurrentAdminInfo = AdminInfoOfBuilding(1);
    ModuleEditAllowed = true;
  }
  void TearDown() override {
    BuildingSelectedFlags = {};
    BuildingCount = 0;
    CurrentAdminInfo = AdminInfoOfBuilding(0);
  }
  void Remember(AdminInfoRow settings) { ASSERT_EQ(SqlWriteAll_SysInfo_AdminInfo(e, settings), 0) << e.message; }
  AdminInfoRow Remembered() {
    AdminInfoRow settings;
    EXPECT_EQ(SqlFetchAll_SysInfo_AdminInfo(e, settings), 0) << e.message;
    return settings;
  }
  void Drop(std::initializer_list<const char*> tables) {
    for (const char* table : tables)
      ASSERT_EQ(SqlDefaultConnection.run(e, "DROP TABLE IF EXISTS " + SqlName(table)), 0) << e.message;
  }
  SqlErrorList e;
};

TEST_F(EnsureTablesTest, MakesWhatIsMissingInTheOpenBuildings) {
  Drop({"005_1718_Lock_Prerequisites", "007_1718_Lock_Prerequisites", "012_1718_Lock_Prerequisites", "IncomingGrades"});
  EXPECT_EQ(SqlEnsureTableExists(names::Lock_Prerequisites), 2);
  EXPECT_EQ(SqlEnsureTableExists(names::Lock_Prerequisites), 1);
  EXPECT_FALSE(TableExists("007_1718_Lock_Prerequisites"));
  const TableName::Switch there(names::Lock_Prerequisites, "012_1718_Lock_Prerequisites");
  LockTableRow row;
  EXPECT_EQ(SqlFetch_LockTables(e, names::Lock_Prerequisites, row), 0);
  EXPECT_EQ(SqlEnsureTableExists(names::IncomingGrades), 2);
}

TEST_F(EnsureTablesTest, AsksBeforeATableThatHasBeenThereIsMadeAgain) {
  const char* question =
      "You are about to create a new Test Scores file, but apparently it had been previously created.  "
      "Click OK to create a new file or Cancel to restore from backup.";
  const struct {
    TableName& table;
    bool known;
    const char* answer;
    int result;
    bool mayEdit;
  } cases[] = {{names::TestScores, false, nullptr, 2, true},
               {names::TestScores, true, "Cancel", 0, false},
               {names::TestScores, true, "OK", 2, true},
               {names::HealthHistory, false, nullptr, 2, true},
               {names::HealthHistory, true, nullptr, 0, true}};
  for (const auto& c : cases) {
    Drop({"TestScores", "HealthHistory"});
    AdminInfoRow settings;
    settings.IsTestScoresFileCreated = settings.IsHealthHistoryFileCreated = c.known;
    Remember(settings);
    ModuleEditAllowed = true;
    UiScript ui;
    if (c.answer) ui.answer(question, c.answer);
    EXPECT_EQ(SqlEnsureTableExists(c.table), c.result);
    EXPECT_EQ(TableExists(c.table), c.result == 2);
    EXPECT_EQ(ModuleEditAllowed, c.mayEdit);
    EXPECT_EQ(
        &c.table == &names::TestScores ? Remembered().IsTestScoresFileCreated : Remembered().IsHealthHistoryFileCreated,
        c.known || c.result == 2);
  }
}

TEST_F(EnsureTablesTest, MakesTablesTogetherThatBelongTogether) {
  Drop({"005_Activities_DefsRef", "012_Activities_DefsRef", "012_1718_SB_ResultDefs"});
  EXPECT_EQ(SqlEnsureTableExists(names::Activities_DefsMain), 2);
  EXPECT_TRUE(TableExists("005_Activities_DefsMain") && TableExists("012_Activities_DefsRef"));
  Remember({.IsStandardDefsFilesCreated = true});
  EXPECT_EQ(SqlEnsureTableExists(names::SB_SubjectAreas), 2);
  EXPECT_TRUE(TableExists("012_1718_SB_ResultDefs"));
}

TEST_F(EnsureTablesTest, TellsWhatItCouldNotMake) {
  const struct {
    const char *statement, *message;
    int result;
  } cases[] = {
      {"SELECT 1 FROM information_schema", "The server refused the statement.", 0},
      {"CREATE TABLE", "The database lacks a table for this, and it could not be created.\n\nTable: TestScores", 0},
      {"DELETE FROM `005_1718_SysInfo_AdminInfo`", "Unable to update AdminInfo after new table creation.", 1}};
  for (const auto& c : cases) {
    Drop({"TestScores"});
    UiScript ui;
    if (c.result == 1) ui.answer("The server refused the statement.");  // saving the settings shows its own error
    ui.answer(c.message);
    sqlFault = [&](std::string_view text) { return text.starts_with(c.statement); };
    EXPECT_EQ(SqlEnsureTableExists(names::TestScores), c.result);
    sqlFault = {};
    EXPECT_FALSE(Remembered().IsTestScoresFileCreated);
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);
  }
}
}  // namespace
