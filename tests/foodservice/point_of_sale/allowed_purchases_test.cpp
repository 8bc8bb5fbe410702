#include "foodservice/point_of_sale/allowed_purchases.h"

#include "../lunch_office.h"
#include "sql/tables/Sql_LunchPOSSettings.h"
#include "students/records/lunch_records.h"

namespace {
constexpr ItemId list = 2601, message = 1102;

class AllowedPurchases : public LunchOffice {
 protected:
  AllowedPurchases() {
    TestDatabase_Make({&names::LunchPOSSettings, &names::LunchPOSAllowedAlaCartes});
    enroll(TestStudent(1, "Adams"));
  }
  LunchPOSSettingsRecord stored() {
    LunchPOSSettingsRecord settings;
    EXPECT_TRUE(SqlSucceeded(SqlFetchByStuRefNum_LunchPOSSettings(errors, settings, 1)));
    return settings;
  }
};

TEST_F(AllowedPurchases, AreStoredAsTheyWereTicked) {
  ui.cell(list, {2, 0}).cell(list, {5, 0}).cell(list, {5, 2}).cell(list, {8, 0}).check([&] {
    EXPECT_EQ(ui.title(), "Allowed Purchases - Adams, Jo");
    const Lines rows = ui.rows(list);
    ASSERT_EQ(rows.size(), 46u);
    for (int row = 6; const char* name : {"Student Second Lunch", "Program Lunch", "Pizza", "(empty)"})
      EXPECT_THAT(rows[row++], testing::HasSubstr(name));
  });
  ui.cell(list, {5, 2}).type(message, std::string(199, 'x')).click(OK);
  EditAllowedPurchases(1, *prices, 1, false);

  LunchPOSSettingsRecord expected;
  expected.StuRefNum = 1;
  expected.IsBreakfastMilkAllowed = false;
  expected.IsItemAllowed[LunchTime] = {false, false, true};
  expected.MessageToPOS = std::string(199, 'x');
  EXPECT_EQ(stored(), expected);

  ui.cell(list, {0, 0}).click(Cancel);
  EditAllowedPurchases(1, *prices, 1, false);
  ui.cell(list, {0, 0}).type(message, "y").answer("read-only access").click(OK);
  EditAllowedPurchases(1, *prices, 1, true);
  EXPECT_EQ(stored(), expected);
}

TEST_F(AllowedPurchases, OfAnotherDeskAreNotReplacedUnasked) {
  const auto otherDeskSaves = [&] {
    LunchPOSSettingsRecord theirs;
    theirs.StuRefNum = 1;
    theirs.MessageToPOS = "Peanut allergy";
    EXPECT_TRUE(SqlSucceeded(SqlSave_LunchPOSSettings(errors, theirs)));
  };
  ui.check(otherDeskSaves).click(OK);
  EditAllowedPurchases(1, *prices, 1, false);
  EXPECT_EQ(stored().MessageToPOS, "Peanut allergy");

  ui.cell(list, {0, 0}).type(message, "Mine").check([&] {
    TestDatabase_Run("UPDATE " + TestDatabase_Login().dataSourceName.str() + "." + SqlName(names::LunchPOSSettings) +
                     " SET MessageToPOS='Bee stings'");
  });
  ui.click(OK).answer("Someone else has changed what this student may buy", "No");
  ui.check([&] { EXPECT_EQ(ui.text(message), "Bee stings"); }).click(OK);
  EditAllowedPurchases(1, *prices, 1, false);
  EXPECT_EQ(stored().MessageToPOS, "Bee stings");
  EXPECT_FALSE(stored().IsBreakfastAllowed);
}
}  // namespace
