#include "reports/options.h"

#include <gtest/gtest.h>

#include "session/built_in_menus.h"
#include "session/rights.h"
#include "students/runs/student_run.h"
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
  ui.click(OK)
      .answer("Please enter the start date.")
      .type(from, "3//5")
      .click(OK)
      .answer("\"3//5\"")
      .type(from, "02/30")
      .click(OK)
      .answer("\"02/30\"")
      .type(from, "4/1")
      .click(OK)
      .answer("Please enter the end date.")
      .type(to, "3/31")
      .click(OK)
      .answer("The start date is later than the end date.")
      .type(from, "3/30")
      .click(OK);
  EXPECT_TRUE(DateRangeDialog("", start, end));
  EXPECT_EQ(start, day(2018, 3, 30));
}

using Filter = DemographicFilter;

TEST(DemographicFilter, ComparesWhatIsAskedFor) {
  StudentSummaryRecord s;
  GeneralStudentRow g;
  StudentContactRef c;
  StudentLunchRecord lunch;
  const RunStudent student{.slot = 1, .summary = &s, .general = &g, .contacts = &c, .lunch = &lunch};
  const auto passing = [&](std::int16_t Filter::*value) {
    std::string positions;
    for (const std::int16_t position : {1, 2, 3}) {
      Filter filter;
      filter.*value = position;
      if (DemographicFilter_StudentPasses(student, filter)) positions += std::to_string(position);
    }
    return positions;
  };
  const struct {
    std::int16_t Filter::*value;
    std::function<void()> change;
    const char *before, *after;  // the positions that let the student pass
  } cases[] = {{&Filter::gender, [&] { s.Gender = 'M'; }, "1", "13"},
               {&Filter::ethnicity, [&] { s.Race = 2; }, "1", "13"},
               {&Filter::migrant, [&] { c.Migrant = 1; }, "13", "12"},
               {&Filter::specialEd, [&] { g.IsSpecialEducation = true; }, "13", "12"},
               {&Filter::lunch, [&] { lunch.LunchStatus = 'R'; }, "13", "12"},
               {&Filter::lunch, [&] { lunch.LunchStatus = 'A'; }, "12", "1"},
               {&Filter::ell, [&] { s.LepPart = 1; }, "13", "12"}};
  for (const auto& each : cases) {
    EXPECT_EQ(passing(each.value), each.before);
    each.change();
    EXPECT_EQ(passing(each.value), each.after);
  }
}

TEST(DemographicFilter, IsActiveWhileItLeavesAnybodyOut) {
  const TestDistrict district;
  BuildPopupMenus();
  constexpr ItemId gender = 2701, lunch = 2705;
  Filter filter{.lunch = 3};
  UiScript ui;
  SessionPrivileges.Sensitive = 3;
  ui.check([&] { EXPECT_FALSE(ui.visible(lunch)); }).pick(gender, "Female").click(Cancel);
  EXPECT_FALSE(DemographicFilter_Dialog(filter));
  EXPECT_TRUE(filter.active);
  EXPECT_EQ(filter.gender, 2);

  SessionPrivileges.Sensitive = 1;
  ui.pick(gender, "All").pick(lunch, "All").click(OK);
  EXPECT_TRUE(DemographicFilter_Dialog(filter));
  EXPECT_FALSE(filter.active);

  filter = {.ethnicity = 7, .migrant = 3, .ell = 0};
  const auto texts = DemographicFilter_Texts(filter);
  EXPECT_EQ((std::vector<std::string>{texts.begin(), texts.end()}),
            (std::vector<std::string>{"All", "Unknown", "Non-migrant", "All", "All", "Unknown"}));
}
