#include "reports/options.h"

#include <gtest/gtest.h>

#include "support/district.h"
#include "support/ui_script.h"

namespace {
constexpr ItemId from = 1101, to = 1102;
Seconds1904 day(int year, int month, int day) {
  return Date_RecordToSeconds(
      {static_cast<std::int16_t>(year), static_cast<std::int16_t>(month), static_cast<std::int16_t>(day)});
}
}  // namespace

TEST(DateRange, IsMadeOfWholeDaysOfTheSchoolYear) {
  const TestDistrict district;
  Seconds1904 start = day(2018, 3, 1) + 3600, end = day(2018, 3, 15) + 3600;
  UiScript ui;
  ui.type(from, "9-5")
      .type(to, "3.15")
      .click(from)
      .check([&] {
        EXPECT_EQ(ui.text(from), "09/05/17");
        EXPECT_EQ(ui.text(to), "03/15/18");
      })
      .click(Cancel);
  EXPECT_FALSE(DateRangeDialog("Print Transactions", start, end));
  EXPECT_EQ(start, day(2018, 3, 1) + 3600);

  ui.click(OK);
  EXPECT_TRUE(DateRangeDialog("Print Transactions", start, end));
  EXPECT_EQ(start, day(2018, 3, 1));
  EXPECT_EQ(end, day(2018, 3, 16) - 1);

  ui.type(from, "3/15").key("Return");
  EXPECT_TRUE(DateRangeDialog("Print Transactions", start, end));
  EXPECT_EQ(start, day(2018, 3, 15));
  EXPECT_EQ(end, start + 86399);
}

TEST(DateRange, NeedsTwoRealDatesInOrder) {
  const TestDistrict district;
  Seconds1904 start = 0, end = 0;
  UiScript ui;
  const auto beeps = [&](int count) { return [&ui, count] { EXPECT_EQ(ui.beeps(), count); }; };
  ui.click(OK)
      .check(beeps(1))
      .type(from, "3//5")
      .click(OK)
      .check(beeps(2))
      .type(from, "02/30")
      .click(OK)
      .check(beeps(3))
      .type(from, "4/1")
      .click(OK)
      .check(beeps(4))
      .type(to, "3/31")
      .click(OK)
      .answer("The start date is later than the end date.")
      .type(from, "3/30")
      .click(OK);
  EXPECT_TRUE(DateRangeDialog("", start, end));
  EXPECT_EQ(start, day(2018, 3, 30));
}
