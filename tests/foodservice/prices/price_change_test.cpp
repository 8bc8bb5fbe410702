#include "foodservice/prices/price_change.h"

#include "../lunch_office.h"

using testing::ElementsAre;

namespace {
class PriceChange : public LunchOffice {
 protected:
  PriceChange() {
    const Seconds1904 day = on(9, 11);
    enroll(TestStudent(1, "Adams", 3), 'P',
           {{.date = on(9, 5), .amount = 2000},
            {.date = day - 1, .amount = -260, .type = 200},
            {.date = day, .amount = -260, .type = 200},
            {.date = day + 1, .amount = 260, .type = 200},
            {.date = day + 2, .amount = -260, .type = 200, .deleted = true},
            {.date = day + 3, .amount = -260, .type = 200, .priceGroup = 2},
            {.date = day + 4, .amount = -340, .type = 221},
            {.date = day + 5, .amount = -175, .type = 223},
            {.date = day + 6, .amount = -260, .type = 200}});
    prices->Meals[0][LunchTime][PaidMeal].StuCost = 275;
    prices->AlaCarte[0][LunchTime][0].StuCost = 999;
    prices->AlaCarte[0][LunchTime][2].StuCost = 200;
    EXPECT_TRUE(WriteMealPrices(*prices));
  }

  static std::vector<int> amounts() {
    const LunchAccount account = student(1);
    EXPECT_EQ(account.balance(), account.sum());
    std::vector<int> all;
    for (const LunchRow& row : account.rows()) all.push_back(row.amount);
    return all;
  }
};

TEST_F(PriceChange, MovesAmountsAndBalanceTogetherOrNotAtAll) {
  const std::vector<int> before = amounts();
  failEachStatement([] { return RecalculateLunchBalances(PricesOf::Meals, on(9, 11)); },
                    [&](int n) { EXPECT_EQ(amounts(), before) << n; });
  EXPECT_THAT(amounts(), ElementsAre(2000, -260, -275, 275, -275, -260, -340, -175, -275));
  for (const int cents : {0, 275}) {  // a return stays a return at a price of zero
    prices->Meals[0][LunchTime][PaidMeal].StuCost = cents;
    EXPECT_TRUE(WriteMealPrices(*prices) && RecalculateLunchBalances(PricesOf::Meals, on(9, 11)));
  }
  EXPECT_TRUE(RecalculateLunchBalances(PricesOf::AlaCarte, on(9, 11)));
  EXPECT_THAT(amounts(), ElementsAre(2000, -260, -275, 275, -275, -260, -340, -200, -275));
}

TEST_F(PriceChange, LeavesOutAnAccountThatAnotherDeskShows) {
  const std::vector<int> before = amounts();
  enroll(TestStudent(2, "Vang", 3), 'P', {{.date = on(9, 12), .amount = -260, .type = 200}});
  enroll(TestStudent(3, "Cruz", 3), 'P', {{.date = on(9, 12), .amount = -45, .type = 203}});  // no new price
  const auto other = otherDeskHolds(names::StudentLunch, "StuRefNum IN (1,3)");
  ui.answer("\n\nAdams, Jo\n\n");
  EXPECT_TRUE(RecalculateLunchBalances(PricesOf::Meals, on(9, 11)));
  EXPECT_EQ(amounts(), before);
  EXPECT_EQ(student(2).balance(), -275);
}
}  // namespace
