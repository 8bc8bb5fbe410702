#include "session/admin_info.h"

#include <gtest/gtest.h>

#include "session/rights.h"
#include "sql/locks.h"
#include "sql/tables/Sql_LockTables.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
class AdminInfoTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    BuildingTable = {};
    BuildingTable[0] = {"District", "0", ""};
    BuildingTable[1] = {"High School", "5", "001"};
    BuildingTable[2] = {"Middle School", "12", "002"};
    BuildingCount = 3;
    BuildingSelectedFlags = {0, 1, 0};
    CurrentAdminInfo = AdminInfoOfBuilding(1);
    RegisterTableNames(2017);
    for (const int building : {0, 5}) {
      RegisterSysInfoTables(building, 2017);
      TestDatabase_Make({&names::SysInfo_AdminInfo, &names::SysInfo_DaysCycle});
      AdminInfoRow row;
      row.SchoolPeriods = static_cast<std::int16_t>(building + 3);
      row.IsSecurityDisabled = building == 0;
      row.AdminPassword = building == 0 ? "district" : "stale";
      DaysCycle cycle{.DaysInCycle = 2, .DayLabels = {"A", "B"}};
      ASSERT_EQ(SqlWriteAll_SysInfo_AdminInfo(e, row), 0) << e.message;
      ASSERT_EQ(SqlWriteAll_SysInfo_DaysCycle(e, cycle), 0) << e.message;
    }
  }
  void TearDown() override {
    BuildingSelectedFlags = {};
    BuildingCount = 0;
    CurrentAdminInfo = AdminInfoOfBuilding(0);
  }
  SqlErrorList e;
};

TEST_F(AdminInfoTest, ReadsTheDistrictAndTheOpenBuilding) {
  EXPECT_EQ(AdminInfoOfBuilding(2), nullptr);
  EXPECT_EQ(AdminInfoOfBuilding(-1), nullptr);
  ASSERT_TRUE(ReadAdminInfo_AllBuildings());
  EXPECT_EQ(AdminInfoOfBuilding(0)->SchoolPeriods, 3);
  EXPECT_EQ(CurrentAdminInfo->AdminPassword, "district");
  EXPECT_TRUE(CurrentAdminInfo->IsSecurityDisabled);
  EXPECT_TRUE(MayShowPasswords());
  EXPECT_EQ(LastPeriodNumber, 8);
  EXPECT_EQ(CycleDayCount, 2);
  EXPECT_EQ(CycleDayLabels, "AB          ");
  EXPECT_EQ(names::SysInfo_AdminInfo.text(), "005_1718_SysInfo_AdminInfo");
}

TEST_F(AdminInfoTest, SavesSettingsAndCycleTogether) {
  ASSERT_TRUE(ReadAdminInfo_AllBuildings());
  SqlFault_EachStatement(
      [&] {
        AdminInfoRecord changed = *CurrentAdminInfo;
        changed.SchoolPeriods = 9;
        changed.DaysInCycle = 13;
        UiScript ui;
        sqlFault = [&, fault = sqlFault](std::string_view text) { return fault(text) && (ui.answer(""), true); };
        return WriteAdminInfo(changed);
      },
      [&](int) {
        ASSERT_TRUE(ReadAdminInfo_AllBuildings());
        EXPECT_EQ(std::pair(CurrentAdminInfo->SchoolPeriods, CurrentAdminInfo->DaysInCycle),
                  std::pair(std::int16_t{8}, std::int16_t{2}));
      });
  ASSERT_TRUE(ReadAdminInfo_AllBuildings());
  EXPECT_EQ(std::pair(LastPeriodNumber, CycleDayCount), std::pair(std::int16_t{9}, std::int16_t{12}));
}

TEST_F(AdminInfoTest, ReleasesTheLocksOfEveryBuilding) {
  const TableName::Switch second(names::Lock_Prerequisites, "012_1718_Lock_Prerequisites");
  for (TableName* table : AllTableNames())
    if (std::string_view(table->base()).starts_with("Lock_")) {
      SqlDefaultConnection.run(e, "DROP TABLE IF EXISTS " + SqlName(*table));
      ASSERT_EQ(SqlCreateTable_LockTables(e, *table), 0) << e.message;
    }
  Locks_SetHolder(12, 2017, "ANN");
  ASSERT_TRUE(LockTable(names::Lock_Prerequisites));  // and then her program ended
  const TableLock atWork(names::Lock_DayNames);
  UiScript ui;
  ui.answer("the prerequisites: ANN on " + GetLocalIpAddress().value_or("??") + ", since ");
  EXPECT_TRUE(ReleaseGlobalLocks());
  EXPECT_TRUE(LockTable(names::Lock_Prerequisites, false));
  EXPECT_FALSE(LockTable(names::Lock_DayNames, false));
}

TEST(Rights, FollowThePrivilegesOfTheUser) {
  AdminInfoOfBuilding(0)->IsSecurityDisabled = false;
  SessionPrivileges = {};
  EXPECT_TRUE(MayChange(Right::None));
  EXPECT_FALSE(MayRead(Right::Attendance) || MayShowPasswords());
  SessionPrivileges.Attendance = 3;
  SessionPrivileges.Passwords = 2;
  SessionPrivileges.StandardsAndBenchmarks = 1;
  EXPECT_FALSE(MayRead(Right::Attendance));
  EXPECT_TRUE(MayRead(Right::Passwords) && MayShowPasswords());
  EXPECT_FALSE(MayChange(Right::Passwords));
  EXPECT_TRUE(MayChange(Right::StandardsAndBenchmarks));
  SessionPrivileges = {};
}
}  // namespace
