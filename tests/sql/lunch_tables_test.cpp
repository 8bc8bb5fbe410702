// Lunch money: the point-of-sale program writes to the same accounts while the office has them open.
#include <gtest/gtest.h>

#include <algorithm>

#include "sql/locks.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_LunchPOSSettings.h"
#include "sql/tables/Sql_MealPrices.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "sql/tables/Sql_SysInfo.h"
#include "support/database.h"

namespace {
const Seconds1904 noon = Date_RecordToSeconds({.year = 2017, .month = 9, .day = 11, .hour = 12});
constexpr std::uint32_t ann = 4'000'000'000, bob = 7, family = 3'000'000'000;

class LunchTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    TestDatabase_Open(SqlSecondConnection);
    RegisterTableNames(2017);
    RegisterBuildingTables(5, 2017);
    TestDatabase_Make({&names::StudentLunch, &names::StudentLunchTransactions, &names::ContactLunchTransactions,
                       &names::CashAccounts, &names::Contacts, &names::StuContactRef});
  }
  void TearDown() override { TestDatabase_Close(SqlSecondConnection); }
  void Run(const std::string& statement, Connection& connection = SqlDefaultConnection) {
    ASSERT_EQ(connection.run(e, statement), 0) << e.message;
  }
  std::vector<LunchRow> RowsOf(std::uint32_t student) {
    std::vector<LunchRow> rows;
    EXPECT_EQ(SqlFetchByStuRefNum_StudentLunchTrans(e, rows, student), 0) << e.message;
    return rows;
  }
  std::vector<std::int32_t> AmountsOf(std::uint32_t student) {
    std::vector<std::int32_t> amounts;
    for (const LunchRow& row : RowsOf(student)) amounts.push_back(row.amount);
    std::ranges::sort(amounts);
    return amounts;
  }
  std::int32_t BalanceOf(std::uint32_t student) {
    StudentLunchRecord record;
    EXPECT_EQ(SqlFetchOne_StudentLunch(e, record, student, false), 0) << e.message;
    return record.Balance;
  }
  SqlErrorList e;
};

TEST_F(LunchTablesTest, ASaveTouchesOnlyWhatItChanged) {
  const std::vector<LunchRow> stored = {{.stuRef = ann, .date = noon, .amount = 2000, .status = 'C'},
                                        {.stuRef = ann, .date = noon, .amount = -260, .type = 200},
                                        {.stuRef = ann, .date = noon, .amount = -45, .type = 203}};
  ASSERT_EQ(SqlSaveRows_StudentLunchTrans(e, stored), 0) << e.message;
  std::vector<LunchRow> shown = RowsOf(ann);
  Run("INSERT INTO `1718_StudentLunchTransactions` (StuRefNum,TransactionDate,Amount,TransactionType) "
      "VALUES (4000000000,NOW(),-125,223)",
      SqlSecondConnection);
  for (LunchRow& row : shown) {
    if (row.amount == -260) row.used = false;
    if (row.amount == -45) row.deleted = row.changed = true;
    if (row.amount == 2000) row.amount = 1;  // not marked as changed
  }
  shown.push_back({.stuRef = ann, .date = noon, .amount = 500, .check = "10457"});
  SqlFault_EachStatement([&] { return SqlSaveRows_StudentLunchTrans(e, shown) == 0; },
                         [&](int) {
                           EXPECT_EQ(AmountsOf(ann), (std::vector{-260, -125, -45, 2000}));
                         });
  EXPECT_EQ(AmountsOf(ann), (std::vector{-125, -45, 500, 2000}));
  EXPECT_EQ(std::ranges::count(RowsOf(ann), true, &LunchRow::deleted), 1);
}

TEST_F(LunchTablesTest, EqualTransfersOfOneMomentStaySeveral) {
  ASSERT_EQ(SqlInsert_Contacts(e, {.FamRefNum = family, .FirstName = "Amy", .LastName = "Olson"}), 0) << e.message;
  const LunchRow transfer{.stuRef = ann, .date = noon, .amount = 1000, .type = 1};
  ASSERT_EQ(SqlSaveRows_StudentLunchTrans(e, std::vector(3, transfer)), 0) << e.message;
  LunchRow side = transfer;
  side.famRef = family;
  side.amount = -1000;
  ASSERT_EQ(SqlSaveRows_ContactLunchTrans(e, std::vector(2, side)), 0) << e.message;
  const std::vector<LunchRow> rows = RowsOf(ann);
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_EQ(std::ranges::count(rows, "Olson, Amy", &LunchRow::partner), 2);
  EXPECT_EQ(std::ranges::count(rows, 0u, &LunchRow::famRef), 1);  // its other side is lost: the money is still here
}

TEST_F(LunchTablesTest, NewPricesMoveBalancesToTheCent) {
  const Seconds1904 before = noon - 1;
  const std::vector<LunchRow> rows = {
      {.stuRef = ann, .date = before, .amount = 2000},
      {.stuRef = ann, .date = before, .amount = -260, .type = 200},
      {.stuRef = ann, .date = noon, .amount = -260, .type = 200},
      {.stuRef = ann, .date = noon, .amount = 260, .type = 200},                    // given back
      {.stuRef = ann, .date = noon, .amount = -260, .type = 200, .deleted = true},  // counts in no balance
      {.stuRef = ann, .date = noon, .amount = -260, .type = 200, .priceGroup = 1},
      {.stuRef = ann, .date = noon, .amount = -45, .type = 203},
      {.stuRef = bob, .date = noon, .amount = -260, .type = 200},
  };
  ASSERT_EQ(SqlSaveRows_StudentLunchTrans(e, rows), 0) << e.message;
  ASSERT_EQ(SqlSave_StudentLunch(e, ann, {.NoCharges = true, .Balance = 13'107'201}), 0) << e.message;
  ASSERT_EQ(SqlSave_StudentLunch(e, bob, {.LunchStatus = 'R', .Balance = -260}), 0) << e.message;
  const LunchPrice prices[] = {{200, 0, 271}, {203, 0, 50}};
  SqlFault_EachStatement([&] { return SqlUpdatePricesByCriteria_StudentLunchTrans(e, prices, noon) == 0; },
                         [&](int) {
                           EXPECT_EQ(BalanceOf(ann), 13'107'201);
                           EXPECT_EQ(AmountsOf(bob), (std::vector{-260}));
                         });
  EXPECT_EQ(AmountsOf(ann), (std::vector{-271, -271, -260, -260, -50, 271, 2000}));
  EXPECT_EQ(BalanceOf(ann), 13'107'201 - 5);  // the costlier meal was given back, the milk was not
  EXPECT_EQ(BalanceOf(bob), -271);

  sqlFault = [&](std::string_view text) {  // a register makes a sale in between, and will deduct it itself
    return text.find("SET CheckNumber") != text.npos &&
           SqlSecondConnection.run(
               e, "INSERT INTO `1718_StudentLunchTransactions` (StuRefNum,TransactionDate,Amount) VALUES (?,NOW(),-99)",
               std::array{Arg(bob)}) != 0;
  };
  EXPECT_EQ(SqlUpdatePricesByCriteria_StudentLunchTrans(e, prices, noon), 0) << e.message;
  sqlFault = {};
  EXPECT_EQ(BalanceOf(bob), -271);
}

TEST_F(LunchTablesTest, AccountsWithoutARowCanBeHeldToo) {
  for (const std::uint32_t student : {ann, 0u}) {  // 0: the cash accounts
    const AllOrNothing locking;
    ASSERT_EQ(SqlLockRow_StudentLunch(e, student), 0) << e.message;
    ASSERT_EQ(SqlSecondConnection.setLockWait(e, 0), 0);
    SqlErrorList refused;
    EXPECT_LT(SqlSecondConnection.run(refused,
                                      "INSERT INTO `1718_StudentLunch` (StuRefNum,Balance) VALUES (?,5) "
                                      "ON DUPLICATE KEY UPDATE Balance=Balance+5",
                                      std::array{Arg(student)}),
              0);
    EXPECT_EQ(SqlStateToErrorCode(refused), 1);
  }
  ASSERT_EQ(SqlSave_StudentLunch(e, ann, {.Balance = 500}), 0);
  const AllOrNothing locking;
  ASSERT_EQ(SqlLockRow_StudentLunch(e, ann), 0);
  EXPECT_EQ(BalanceOf(ann), 500);
}

TEST_F(LunchTablesTest, FamiliesOwnTheSumOfTheirRows) {
  const std::vector<LunchRow> rows = {{.famRef = family, .date = noon, .amount = 3000},
                                      {.famRef = family, .date = noon, .amount = -1005, .type = 1},
                                      {.famRef = family, .date = noon, .amount = 700, .deleted = true}};
  ASSERT_EQ(SqlSaveRows_ContactLunchTrans(e, rows), 0) << e.message;
  Run("UPDATE `1718_ContactLunchTransactions` SET IsBeenDeleted=NULL WHERE Amount=3000");  // by another program
  StudentContactRef links{.StuRefNum = ann};
  links.Slots[0] = {.FamRefNum = 12, .IsUsed = true, .RecordType = 7};
  links.Slots[1] = {.FamRefNum = 13, .IsUsed = true, .RecordType = 1};
  TestDatabase_Make({&names::StuContactRefOther});
  ASSERT_EQ(SqlSave_StudentContactRef(e, links), 0) << e.message;
  std::vector<FamilyLunchAccount> all;
  ASSERT_EQ(SqlFetchAll_ContactLunch(e, all), 0) << e.message;
  EXPECT_EQ(all, (std::vector<FamilyLunchAccount>{{12, 0}, {family, 1995}}));
  FamilyLunchAccount one;
  ASSERT_EQ(SqlFetchOne_ContactLunch(e, one, family), 0);
  EXPECT_EQ(one, all[1]);
  ASSERT_EQ(SqlFetchOne_ContactLunch(e, one, 13), 0);
  EXPECT_EQ(one, FamilyLunchAccount{});

  ASSERT_EQ(SqlCreateTable_FamilyLunchBalance_View(e), 0) << e.message;
  std::string balance;
  ASSERT_EQ(
      SqlDefaultConnection.rows(
          e, "SELECT CAST(ROUND(Balance,2) AS CHAR) FROM `1718_FamilyLunchBalance_View` WHERE FamRefNum=3000000000", {},
          [&](auto row) { balance = row[0].s; }),
      0);
  EXPECT_EQ(balance, "19.95");
  Run("DROP VIEW `1718_FamilyLunchBalance_View`");
}

TEST_F(LunchTablesTest, CashAccountsOfABuilding) {
  const LunchRow sale{.date = noon, .amount = -360, .type = 204}, note{.date = noon, .type = 2};
  ASSERT_EQ(SqlSaveRows_CashAccounts(e, std::array{sale, note}, CashAccount::Adult), 0) << e.message;
  std::vector<LunchRow> rows;
  ASSERT_EQ(SqlFetchByAccountType_CashAccounts(e, rows, CashAccount::Adult, LunchRows::StatusNotes), 0);
  EXPECT_EQ(rows.size(), 1u);
  ASSERT_EQ(SqlFetchByAccountType_CashAccounts(e, rows, CashAccount::Student, LunchRows::All), 0);
  EXPECT_TRUE(rows.empty());
}

TEST_F(LunchTablesTest, PricesOfAllGroupsOrNone) {
  TestDatabase_Make({&names::MealPrices_MealDefs, &names::MealPrices_AlaCarteDefs, &names::MealPrices_PricingGroups});
  const auto read = [&] {
    auto prices = std::make_unique<MealPricesRecord>();
    EXPECT_EQ(SqlFetchAll_MealPrices_PricingGroups(e, *prices), 0) << e.message;
    EXPECT_EQ(SqlFetchByPriceGroupIDAndMealTimeID_MealPrices_MealDefs(e, *prices), 0);
    EXPECT_EQ(SqlFetchByPriceGroupIDAndMealTimeID_MealPrices_AlaCarteDefs(e, *prices), 0);
    return prices;
  };
  const auto old = read(), next = read();
  next->Meals[5][1][13] = {"Lunch", 260, 1250, 29825};
  next->AlaCarte[0][0][99] = {"Juice", 45};
  next->PricingGroups = {{0, 6, "K", "6"}, {7, 12, "7", "12"}};
  SqlFault_EachStatement([&] { return SqlWriteAll_MealPrices(e, *next) == 0; },
                         [&](int) { EXPECT_TRUE(*read() == *old); });
  EXPECT_TRUE(*read() == *next);
  Run("INSERT INTO `1718_MealPrices_PricingGroups` (PricingGroupID) VALUES (3)");
  EXPECT_EQ(read()->PricingGroups.size(), 2u);
}

TEST_F(LunchTablesTest, SettingsOfTheirOwnOutliveTheOpenTransaction) {
  TestDatabase_Make({&names::LunchPOSSettings, &names::LunchPOSAllowedAlaCartes, &names::SysInfo_LunchNoticeMsg});
  std::optional<AllOrNothing> saving(std::in_place);
  ASSERT_EQ(SqlLockAllRows(e, names::StudentLunch), 0);
  LunchPOSSettingsRecord read, settings;
  settings.StuRefNum = ann;
  settings.IsLunchMilkAllowed = settings.IsItemAllowed[1][99] = false;
  settings.MessageToPOS = "No nuts";
  ASSERT_EQ(SqlSave_LunchPOSSettings(e, settings, SqlSecondConnection), 0) << e.message;
  LunchNoticeMessage message;
  {
    Run("INSERT INTO `000_1718_SysInfo_LunchNoticeMsg` VALUES ('')", SqlSecondConnection);
    const AllOrNothing editing(SqlSecondConnection);
    ASSERT_EQ(SqlFetchAll_SysInfo_LunchNoticeMsg(e, message, true, SqlSecondConnection), 0);
    ASSERT_EQ(SqlDefaultConnection.setLockWait(e, 0), 0);
    EXPECT_LT(SqlFetchAll_SysInfo_LunchNoticeMsg(e, message, true), 0);  // somebody else is editing it
    ASSERT_EQ(SqlDefaultConnection.setLockWait(e, 3), 0);
  }
  ASSERT_EQ(SqlUpdate_SysInfo_LunchNoticeMsg(e, "Please pay.\rThank you", SqlSecondConnection), 0) << e.message;
  saving.reset();
  ASSERT_EQ(SqlFetchByStuRefNum_LunchPOSSettings(e, read, ann), 0);
  EXPECT_TRUE(read == settings);
  ASSERT_EQ(SqlFetchByStuRefNum_LunchPOSSettings(e, read, bob), 0);
  EXPECT_TRUE(read.IsLunchMilkAllowed && read.IsItemAllowed[1][99]);
  ASSERT_EQ(SqlFetchAll_SysInfo_LunchNoticeMsg(e, message), 0);
  EXPECT_EQ(message, "Please pay.\rThank you");
}
}  // namespace
