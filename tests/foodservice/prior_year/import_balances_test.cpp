#include "foodservice/prior_year/import_balances.h"

#include "../lunch_office.h"
#include "sql/other_tables.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// Last year: Adams 12.00, Baker -1.50, Clark 0.00, and 30.00 for Adams's family. Student 4 had another name.
class Carryover : public LunchOffice {
 protected:
  Carryover() {
    {
      const OtherTables lastYear(2016, 5);
      TestDatabase_Make(
          {&names::Students, &names::StudentLunch, &names::StudentLunchTransactions, &names::ContactLunchTransactions});
      enroll(TestStudent(1, "ADAMS"), 'P', {{.date = on(7, 1), .amount = 1200}});
      enroll(TestStudent(2, "Baker"), 'P', {{.date = on(7, 1), .amount = -150, .type = 100}});
      enroll(TestStudent(3, "Clark"));
      enroll(TestStudent(4, "Moved"), 'P', {{.date = on(7, 1), .amount = 500}});
      addFamily(70, "Adams", {{.date = on(7, 1), .amount = 3000}});
    }
    MemList_Set({});
    for (int n = 0; const char* name : {"Adams", "Baker", "Clark", "Other"}) enroll(TestStudent(++n, name));
    link(1, {{70, LunchContactType}});
  }

  UiScript& date() { return ui.type(1101, "8/20").click(OK).answer("The date you entered is '08/20/17'.", "Yes"); }
};

TEST_F(Carryover, BringsEachBalanceOverOnce) {
  date().answer("different last year: Other, Jo ($ 5.00).").answer("updated for 1 of 1 contact.");
  ImportBalancesFromPriorYear();
  ui.answer("already been entered for the year", "Yes");
  date().answer("already been carried over: 3.").answer("already been carried over: 1.");
  ImportBalancesFromPriorYear();

  EXPECT_THAT(rowsOf(student(1)), ElementsAre("08/20/17 0 I 12.00"));
  EXPECT_THAT(rowsOf(family(70)), ElementsAre("08/20/17 0 I 30.00"));
  EXPECT_EQ(student(2).balance(), -150);
  EXPECT_THAT(rowsOf(student(3)), ElementsAre("08/20/17 0 I 0.00"));
  EXPECT_THAT(rowsOf(student(4)), IsEmpty());
}

TEST_F(Carryover, CountsOnlyWhatWasStoredAndGoesOnFromThere) {
  sqlFault = [records = 0](std::string_view text) mutable {
    return text.starts_with("INSERT INTO `1718_StudentLunch` (`") && ++records == 2;
  };
  date()
      .answer("An error occurred updating student Lunch Accounts.")
      .answer("for 1 of 2 students.")
      .answer("1 of 1 contact.");
  ImportBalancesFromPriorYear();
  sqlFault = nullptr;
  EXPECT_EQ(student(1).balance(), 1200);
  EXPECT_THAT(rowsOf(student(2)), IsEmpty());

  ui.answer("already been entered for the year", "Yes");
  date().answer("for 2 of 3 students.").answer("for 0 of 1 contact.");
  ImportBalancesFromPriorYear();
  EXPECT_EQ(student(1).balance(), 1200);
  EXPECT_EQ(student(2).balance(), -150);
  EXPECT_EQ(family(70).balance(), 3000);
}

TEST_F(Carryover, MindsWhatTheAccountsHoldAlready) {
  const LunchRow ofAnotherAmount{.stuRef = 1, .amount = 1100, .status = CarriedOver},
      deleted{.stuRef = 2, .amount = -100, .status = CarriedOver, .deleted = true},
      byHand{.famRef = 70, .amount = 3000, .status = PaidCash};
  ASSERT_TRUE(SqlSucceeded(SqlSaveRows_StudentLunchTrans(errors, std::array{ofAnotherAmount, deleted})));
  ASSERT_TRUE(SqlSucceeded(SqlSaveRows_ContactLunchTrans(errors, std::array{byHand})));
  ui.answer("already been entered for the year", "Yes");
  date().answer("Jane Adams's family account already shows", "No");
  ui.answer("differs from last year's ending balance for Jo Adams.").answer("Family Balances was cancelled");
  ImportBalancesFromPriorYear();
  EXPECT_EQ(student(1).sum(), 1100);
  EXPECT_EQ(student(2).sum(), -150);
  EXPECT_EQ(family(70).sum(), 3000);
}
}  // namespace
