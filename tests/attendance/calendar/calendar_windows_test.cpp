#include "attendance/calendar/day_names_window.h"
#include "attendance/calendar/special_days_window.h"
#include "attendance/editing_school.h"
#include "attendance/report_calendar.h"
#include "sql/tables/Sql_LockTables.h"

using testing::Contains, testing::HasSubstr;

namespace {
using CalendarWindows = EditingSchool;
constexpr ItemId save = 1062, dayList = 2601;

TEST_F(CalendarWindows, DayNamesSavesOnlyDatesThatExist) {
  constexpr ItemId printDays = 1061, dayNumber = 2501;
  otherDesk("DROP TABLE IF EXISTS " + SqlName(names::Lock_DayNames));
  ASSERT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, names::Lock_DayNames)));
  ui.row(dayList, 10).type("0918").key("Down").answer("six digits").check([&] { EXPECT_EQ(ui.text(dayNumber), "11"); });
  ui.type("091817").key("Return").type("022918").key("Down").key("Down");
  ui.click(save).answer("Day #12").check([&] { EXPECT_EQ(SchoolCalendar::load()->date(11), 0u); });
  ui.type("022818").check([&] { failOnce("INSERT"); }).click(OK).answer("Save changes?", "Yes").answer("");
  ui.system("print", "all").click(printDays).click(OK).answer("Save changes?", "Yes");
  DayNamesCommand();
  EXPECT_EQ(SchoolCalendar::load()->text(11, 3), "Mon 09/18/17");
  EXPECT_EQ(SchoolCalendar::load()->text(1, 3), "Tue 09/05/17");
  EXPECT_THAT(page(0), Contains("12 | 022818 | Wednesday"));
}

TEST_F(CalendarWindows, DayNamesAsksBeforeAbsencesGetAnotherDate) {
  otherDesk("DROP TABLE IF EXISTS " + SqlName(names::Lock_DayNames));
  ASSERT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, names::Lock_DayNames)));
  store(Adams, {{2, 0x06}, {3, 0x80}, {4, 0x78}});
  store(Berg, {{2, 0x60}});
  const std::string old = SchoolCalendar::load()->text(2, 3);
  for (const char* edits : {"Yes", "No"}) {
    ui.row(dayList, 1).type("9/30/17").key("Return").click(save);
    ui.answer("Day #2, 09/30/17, is not earlier than the next day.", "No");
    ui.answer("to another date: 2\n\nDay #2: 2, from 09/06/17 to 09/30/17\n", edits).check([&] {
      EXPECT_EQ(SchoolCalendar::load()->text(2, 3), *edits == 'Y' ? old : "Sat 09/30/17");
    });
    ui.click(OK);
    if (*edits == 'Y') ui.answer("Save changes?", "No");
    DayNamesCommand();
  }
}

TEST_F(CalendarWindows, DayNamesFillsOnlyDaysBetweenTwoDates) {
  otherDesk("DROP TABLE IF EXISTS " + SqlName(names::Lock_DayNames));
  ASSERT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, names::Lock_DayNames)));
  ui.row(dayList, 3).type("000000").key("Alt+W").row(dayList, 13).type("091817").key("Alt+W");
  ui.key("Alt+W").answer("No day was filled.").click(save).click(OK);
  DayNamesCommand();
  days[10] = *days[9] + 86400;  // a Friday; no weekday is left for the next two
  days[13] = *days[9] + 4 * 86400;
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  for (int day = 0; day < SchoolDayCount; ++day) EXPECT_EQ(calendar->date(day + 1), days[day].value_or(0)) << day;
}

TEST_F(CalendarWindows, TakeTheNumberOfADayInTheirLists) {
  constexpr ItemId dayNumber = 2501, grade12 = 1079;
  otherDesk("DROP TABLE IF EXISTS " + SqlName(names::Lock_DayNames));
  ASSERT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, names::Lock_DayNames)));
  for (const UiScript::Speed speed : UiScript::speeds) {
    ui.stream("Tab 58 Return 112017 Return", speed).check([&] {
      EXPECT_EQ(ui.text(dayNumber), "59");
      EXPECT_THAT(ui.rows(dayList)[57], HasSubstr("112017"));
    });
    ui.click(OK).answer("Save changes?", "No");
    DayNamesCommand();

    ui.click(grade12).stream("79 Return Alt+N 80 Return", speed).check([&] {
      EXPECT_THAT(ui.rows(dayList)[78], HasSubstr("No School"));
    });
    ui.click(OK).answer("Save changes?", "No").click(Cancel);
    SpecialDaysWindow();
  }
}

// No day may get a code that was meant for another date.
TEST_F(CalendarWindows, SpecialDaysFollowACalendarThatAnotherDeskHasChanged) {
  constexpr ItemId grade12 = 1079;
  ui.click(grade12).row(dayList, 3).key("Alt+N").check([&] {
    otherDesk("UPDATE " + SqlName(names::DayNames) + " SET DayDate='2017-09-30' WHERE DayNumber=4");
  });
  ui.click(save).answer("Day # 4 is now Sat 09/30/17").click(OK).answer("Save changes?", "No");
  ui.click(grade12).check([&] { EXPECT_THAT(ui.rows(dayList)[3], HasSubstr("Sat 09/30/17")); });
  ui.click(OK).click(Cancel);
  SpecialDaysWindow();
  EXPECT_NE(committed(names::SysInfo_SpecialAtt_12, "AttCode", "DayNumber=4"), NoSchool);
}

TEST_F(CalendarWindows, ReportsNeedTheFirstDay) {
  EXPECT_TRUE(LoadReportDayNames());
  days.front() = 0;
  ASSERT_TRUE(SqlSucceeded(SqlWriteAll_DayNames(errors, days)));
  ui.answer("Day #1 is not defined");
  EXPECT_FALSE(LoadReportDayNames());
}

TEST_F(CalendarWindows, SpecialDaysAreSavedGroupByGroup) {
  constexpr ItemId groupKA = 1061, grade12 = 1079, fill = 1061, noMorning = 2402, noSchool = 2404;
  const auto stored = [&](int day) {
    return committed(names::SysInfo_SpecialAtt_12, "AttCode", Fmt("DayNumber=%d", day));
  };
  ui.click(grade12).click(noMorning).click(fill).answer("Fill the attendance?", "Yes").row(dayList, 3);
  ui.click(noSchool).key("Down").click(noSchool);
  ui.check([&] { failOnce("INSERT"); }).click(OK).answer("Save changes?", "Yes").answer("");
  ui.click(save)
      .check([&] {
        EXPECT_EQ((std::array{stored(4), stored(5), stored(255)}), (std::array{3, 3, 1}));
      })
      .click(OK);
  ui.click(groupKA).click(noSchool).check([&] { EXPECT_THAT(ui.rows(dayList)[4], HasSubstr("No School")); });
  ui.click(OK).answer("Save changes?", "No").click(Cancel);
  SpecialDaysWindow();
  EXPECT_EQ(CurrentAdminInfo->SpecialDaysGrid[4][0], SchoolAllDay);
  EXPECT_EQ(stored(5), NoSchool);
}
}  // namespace
