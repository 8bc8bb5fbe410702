#include "foodservice/prices/price_dialogs.h"

#include "../lunch_office.h"
#include "foodservice/balances/account_balances.h"
#include "foodservice/prices/low_balance_limit_dialog.h"
#include "foodservice/prices/pricing_groups_dialog.h"
#include "support/other_editor.h"

namespace {
enum : ItemId {
  Done = 1,
  Save = 1061,
  Print,
  PastTransactions,
  BreakfastList = 2602,
  LunchList = 2604,
  ReadOnly = 2701,
  Group
};

class Prices : public LunchOffice {
 protected:
  Prices() : LunchOffice(TestDistrict::District) {}

  const MealPricesRecord& stored() {
    EXPECT_TRUE(ReadMealPrices(*read_));
    return *read_;
  }

 private:
  std::unique_ptr<MealPricesRecord> read_ = std::make_unique<MealPricesRecord>();
};

TEST_F(Prices, AreTypedForEachGroup) {
  ui.cell(LunchList, {0, 3}).type("0.43625").pick(Group, "Grades 6 to 12").type("1.6").cell(BreakfastList, {1, 1});
  ui.type("1.005").click(Save).click(Print);
  print().click(Done);
  MealPricesDialog();
  prices->Meals[0][LunchTime][PaidMeal].FedCost = 4363;
  prices->Meals[1][Breakfast][PaidMeal].StuCost = 160;
  prices->Meals[1][Breakfast][ReducedMeal].StuCost = 101;
  EXPECT_TRUE(stored() == *prices);
  EXPECT_THAT(allPrinted(), testing::Contains("Reduced Breakfast | 1.01 | 0.0000 | 0.0000"));

  ui.type("0.7").cell(LunchList, {3, 0}).type("Soup").key("Tab").type("1.5").cell(LunchList, {0, 1}).type("3");
  ui.click(Done).answer("Save changes?", "Yes");
  AlaCartePricesDialog();
  prices->AlaCarte[0][Breakfast][0].StuCost = 70;
  prices->AlaCarte[0][LunchTime][3] = {"Soup", 150};
  prices->AlaCarte[0][LunchTime][0].StuCost = 300;
  EXPECT_TRUE(stored() == *prices);
}

TEST_F(Prices, AfterSalesAreAskedAboutAndOfferedForThePast) {
  TestDatabase_Make({&names::DayNames});
  enroll(TestStudent(1, "Vang", 3), 'P', {{.date = on(9, 11), .amount = -260, .type = 200}});
  ui.cell(LunchList, {0, 1}).type("9").click(Save).answer("already been entered", "No").click(Done);
  MealPricesDialog();
  EXPECT_TRUE(stored() == *prices);

  ui.cell(LunchList, {0, 1}).type("2.75").click(Save).answer("already been entered", "Yes").click(Done);
  ui.answer("apply these new meal prices to past transactions", "Yes").type(1101, "9/11").click(OK);
  MealPricesDialog();
  EXPECT_EQ(student(1).balance(), -275);

  prices->Meals[0][LunchTime][PaidMeal].StuCost = 280;
  EXPECT_TRUE(WriteMealPrices(*prices));
  ui.click(PastTransactions).answer("to past transactions", "Yes").type(1101, "9/11").click(OK);
  MealPricesDialog();
  EXPECT_EQ(student(1).balance(), -280);
}

TEST_F(Prices, AFailedSaveKeepsTheEditsAndStoresNothing) {
  ui.cell(LunchList, {0, 1}).type("9").check([] {
    sqlFault = [](std::string_view text) {
      return text.starts_with("INSERT") && text.find("PricingGroups") != text.npos;
    };
  });
  ui.click(Save).answer("").check([&] {
    sqlFault = nullptr;
    EXPECT_TRUE(ui.enabled(Save));
  });
  ui.click(Done).answer("Save changes?", "No");
  MealPricesDialog();
  EXPECT_TRUE(stored() == *prices);
}

TEST_F(Prices, WhatAnotherDeskHasChangedStaysBesideTheOthers) {
  const auto otherDesk = [&](const char* change) {
    return [=, this] {
      TestDatabase_KillConnection(SqlDefaultConnection);
      OtherDesk desk;
      TestDatabase_Open(desk);
      EXPECT_TRUE(SqlSucceeded(desk.run(errors, change)));
    };
  };
  enroll(TestStudent(1, "Vang", 3), 'P', {{.date = on(9, 11), .amount = -260, .type = 200}});
  ui.cell(BreakfastList, {0, 1}).type("1.11").cell(LunchList, {0, 1}).type("2.22");
  ui.check(otherDesk("UPDATE `1718_MealPrices_MealDefs` SET StuCost=9 WHERE PriceGroupID=0 AND MealTimeID=1"));
  ui.click(Save).answer("already been entered", "Yes").answer("Someone else has changed the prices", "No").check([&] {
    EXPECT_THAT(ui.rows(LunchList).at(0), testing::HasSubstr("0.09"));
    EXPECT_FALSE(ui.enabled(Save));
  });
  ui.pick(Group, "Grades 6 to 12").cell(LunchList, {0, 1}).type("3.33");
  ui.check(otherDesk("UPDATE `1718_MealPrices_PricingGroups` SET FromGrade=7 WHERE PricingGroupID=1"));
  ui.click(Save).answer("already been entered", "Yes").answer("Someone else has changed the prices", "No").check([&] {
    EXPECT_EQ(ui.text(Group), "Grades 7 to 12");
  });
  ui.click(Done).answer("to past transactions", "No");
  MealPricesDialog();
  EXPECT_EQ(stored().Meals[0][Breakfast][PaidMeal].StuCost, 111);
  EXPECT_EQ(stored().Meals[0][LunchTime][PaidMeal].StuCost, 9);

  ui.type(1101, "1").type(1102, "4");
  ui.check(otherDesk("UPDATE `1718_MealPrices_PricingGroups` SET ToGrade=3 WHERE PricingGroupID=0"));
  ui.click(OK).answer("already been entered", "Yes").answer("Someone else has changed the prices", "No").check([&] {
    EXPECT_EQ(ui.text(1102), "3");
  });
  ui.click(OK);
  PricingGroupsDialog();
}

TEST_F(Prices, HaveOneEditorAtATime) {
  const OtherEditor other(names::MealPrices_MealDefs);
  ui.check([&] { EXPECT_TRUE(ui.visible(ReadOnly)); })
      .cell(LunchList, {0, 1})
      .type("1")
      .answer("has it open")
      .click(Done);
  AlaCartePricesDialog();
}

TEST_F(Prices, GroupsMayNotOverlapAndShouldCoverEverybody) {
  prices->Meals[1][LunchTime][PaidMeal].StuCost = 300;
  EXPECT_TRUE(WriteMealPrices(*prices));
  enroll(TestStudent(1, "Vang", 6));
  ui.type(1103, "13").click(OK).answer("between 0 and 12").type(1103, "5").click(OK).answer("overlap");
  ui.type(1103, "7")
      .click(OK)
      .answer("not accounted for", "No")
      .pick(2701, 3)
      .type(1105, "6")
      .type(1106, "6")
      .click(OK);
  PricingGroupsDialog();
  prices->PricingGroups = {{0, 5}, {7, 12}, {6, 6}};
  prices->Meals[2] = prices->Meals[1];  // what sixth graders paid before
  prices->AlaCarte[2] = prices->AlaCarte[1];
  EXPECT_TRUE(stored() == *prices);
}

TEST_F(Prices, TheLowBalanceLimitIsTheDistricts) {
  TestDatabase_Make({&names::SysInfo_AdminInfo});
  AdminInfoRow settings;
  EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_AdminInfo(errors, settings)));
  RegisterSysInfoTables(5, CurrentSchoolYear);
  ui.type(1101, "20000000.01").click(Save).answer("such as 12.50");
  ui.type(1101, "-5").click(Done).answer("Save changes?", "Yes");
  LowBalanceLimitDialog();
  EXPECT_EQ(ReadLowBalanceLimit(), -500);
}
}  // namespace
