#include "attendance/period_lists.h"

#include <gtest/gtest.h>

#include "attendance/period_list_dialog.h"
#include "session/admin_info.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
using C = PeriodAttendanceCriterion;
constexpr std::uint8_t TU = PeriodMarked, TE = TU | PeriodExcused, AU = TU | PeriodAbsent, AE = AU | PeriodExcused;

struct PeriodLists : testing::Test {
  PeriodLists() { LastPeriodNumber = 7; }
  TestDistrict school;
  const PeriodMarks marks{{{9, 1, {0, AE}},
                           {10, 1, {AE, AE, TE, AU, 0, 0, 0, 0, AE}, {0, 0, 0, 3}},
                           {10, 2, {0, AE}},
                           {11, 1, {0, AE, TU, AE, AE}, {0, 0, 0, 3, 100}},
                           {12, 1, {0, AE}}}};
};
}  // namespace

TEST_F(PeriodLists, CountWhatWasAskedFor) {
  C::ReasonFlags third{};
  third[3] = true;
  const std::pair<C, PeriodCounts> cases[] = {
      {{10, 11}, {1, 2, 0, 1}},
      {{.FromDay = 10, .ToDay = 11, .ExcusedChoice = C::Unexcused}, {0, 0, 0, 1}},
      {{10, 11, C::Tardies}, {0, 0, 1}},
      {{.FromDay = 10, .ToDay = 11, .Kind = C::AbsencesOrTardies, .ExcusedChoice = C::Both}, {1, 2, 2, 2}},
      {{.ToDay = 255, .SectionChoice = C::PeriodZero + 1}, {0, 4}},
      {{.ToDay = 255, .ExcusedChoice = C::Both, .Reasons = third}, {0, 0, 0, 2}},
      {{11, 10}, {}},
  };
  for (int n = 0; const auto& [criterion, counts] : cases) EXPECT_EQ(PAList_Get(marks, criterion, 1), counts) << n++;
  EXPECT_EQ(PAList_DaysText({5, 1, 0, 1}), "0.3");
}

TEST_F(PeriodLists, SelectByTheTotalOrByAnyOnePeriod) {
  StudentSummaryRecord s{.StuRefNum = 1, .DbBuildingNumber = 5, .Grade = 9, .IsInUse = true};
  const auto finds = [&](std::int16_t comparison, double number, std::int16_t total) {
    return PAList_Find(
        marks,
        {.FromDay = 10, .ToDay = 11, .LessGreaterChoice = comparison, .NumberValue = number, .TotalChoice = total}, s);
  };
  EXPECT_TRUE(finds(C::AtLeast, 4, C::Total));
  EXPECT_FALSE(finds(C::AtMost, 3.5, C::Total));
  EXPECT_FALSE(finds(C::Exactly, 2, C::Total));
  EXPECT_TRUE(finds(C::Exactly, 2, C::ForAPeriod));
  EXPECT_FALSE(finds(C::AtLeast, 3, C::ForAPeriod));
  s.IsLeftOutOfAttendance = true;
  EXPECT_FALSE(finds(C::AtLeast, 0, C::Total)) << "left out of attendance";
  s.IsLeftOutOfAttendance = false;
  s.DbBuildingNumber = 12;
  EXPECT_FALSE(finds(C::AtLeast, 0, C::Total)) << "of another building";
}

TEST_F(PeriodLists, TheDialogEditsACopy) {
  TestDatabase_Open();
  TestDatabase_Make({&names::DayNames, &names::SysInfo_Reasons, &names::SysInfo_Cutoffs});
  SqlErrorList e;
  ASSERT_EQ(SqlWriteAll_DayNames(e, {0, Date_RecordToSeconds({2017, 9, 6})}), 0);
  UiScript ui;
  C c{.Kind = C::Tardies, .HasFormOptions = true};
  const C before = c;
  ui.check([&] { EXPECT_TRUE(ui.visible(1003) && !ui.visible(2601) && !ui.visible(2703)); }).click(2404).click(Cancel);
  EXPECT_FALSE(PAListOptionsDialog(c, false));
  EXPECT_EQ(c, before);

  ui.type(1101, "2")
      .type(1102, "256")
      .click(1103)
      .answer("from 1 to 255")
      .type("255")
      .type(1103, "1,5")
      .click(2404)
      .answer("such as 12 or 2.5")
      .type("1.5")
      .click(2404)
      .pick(2703, "3")
      .pick(2704, "equals")
      .click(1064)
      .row(2601, 4)
      .click(1001)
      .click(1002)
      .check([&] { EXPECT_EQ(ui.title() + ui.text(2503) + ui.text(2501), "TardiesWednesday 09/06/17unexcused tardy"); })
      .click(OK)
      .answer("Please select the student details and/or the summary option.")
      .click(1002)
      .click(OK);
  ASSERT_TRUE(PAListOptionsDialog(c, true));
  EXPECT_EQ(c, (C{2,
                  255,
                  C::Tardies,
                  C::Exactly,
                  1.5,
                  C::Unexcused,
                  C::PeriodZero + 3,
                  C::Total,
                  {false, false, false, false, true},
                  true,
                  false,
                  true}));
}
