#include "attendance/daily/edit_attendance_window.h"
#include "attendance/daily/edited_year.h"
#include "attendance/daily/enter_attendance_window.h"
#include "attendance/editing_school.h"
#include "office/maintenance/renumber_students.h"
#include "platform/dialogs.h"
#include "session/codes/entry_codes.h"

using testing::AllOf, testing::ElementsAre, testing::HasSubstr;

namespace {
constexpr ItemId allDay = 2602, morning = 2603, afternoon = 2604;

class EnterAttendance : public EditingSchool {
 protected:
  static constexpr ItemId legend = 2502, students = 2601, entries = 2605, readOnly = 2703;
  UiScript& openDay(const char* day) { return ui.type(day).key("Return"); }
};

TEST_F(EnterAttendance, StoresEveryPlainEntry) {
  constexpr int count = 40;
  for (int n = 4; n <= count; ++n) enroll(student(Fmt("Young %02d", n).c_str(), 9));
  EXPECT_TRUE(RenumberGrade(9, 1));
  std::string keys;
  for (int n = 1; n <= count; ++n) keys += Fmt("%d Return %d Return ", n, 1 + n % 4);
  for (int day = 3; const UiScript::Speed speed : UiScript::speeds) {
    openDay(std::to_string(day).c_str()).stream(keys, speed).key("Esc");
    EnterDailyAttendanceWin();
    for (int n = 1; n <= count; ++n)
      EXPECT_EQ(codeOf(n, day), (std::array{0x06, 0x1E, 0x60, 0x78}[n % 4])) << n << " on day " << day;
    ++day;
  }
}

TEST_F(EnterAttendance, ShowsWhatOtherDesksEnterMeanwhile) {
  store(Berg, {{3, 0x06}});
  openDay("3").check([&] {
    store(Cruz, {{3, 0x1E}});
    store(Berg, {});
  });
  for (int pause = 0; pause < 10; ++pause) ui.idle();
  ui.check([&] {
    EXPECT_THAT(ui.rows(entries),
                ElementsAre(HasSubstr("(replaced) | Abs Ex"), AllOf(HasSubstr("102 | Berg"), HasSubstr("Pres | Pres")),
                            AllOf(HasSubstr("103 | Cruz"), HasSubstr("Abs Un | Abs Un"))));
  });
  ui.key("Esc");
  EnterDailyAttendanceWin();
}

TEST_F(EnterAttendance, FollowsOtherDesksWhoGiveNumbers) {
  openDay("3").check([&] {
    const std::string students = SqlName(names::Students);
    otherDesk("UPDATE " + students + " SET StudentID=109 WHERE StuRefNum=2");
    otherDesk("UPDATE " + students + " SET StudentID=102, LastName='Aas' WHERE StuRefNum=3");
  });
  for (int pause = 0; pause < 120; ++pause) ui.idle();
  ui.stream("102 Return 1 Return", UiScript::OneByOne).key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(0, 0, 0x06));
}

TEST_F(EnterAttendance, AFormerNumberMarksNobody) {
  openDay("3").check([&] {
    const std::string students = SqlName(names::Students);
    otherDesk("UPDATE " + students + " SET StudentID=109 WHERE StuRefNum=2");
    otherDesk("UPDATE " + students + " SET StudentID=102 WHERE StuRefNum=3");
  });
  ui.stream("102 Return 1 Return", UiScript::OneByOne)
      .answer("has another number now: 109.\n\nNothing has been changed.");
  ui.stream("102 Return 1 Return", UiScript::OneByOne).key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(0, 0x06));
}

TEST_F(EnterAttendance, ListsSlipsAndGoesOn) {
  StudentSummaryRecord brother = student("Berg", 9);
  brother.FirstName = "Jan";
  enroll(brother);
  struct {
    const char* keys;
    std::array<int, 3> codes;
    const char* notEntered = "";
  } const cases[] = {
      {"101 Alt+A 1 Return 102 Alt+P 2 Return 103 Return 3 Return", {0x04, 0x12, 0x60}},
      {"101 Alt+A 1 Alt+P 4 Return 102 Alt+A 3 Tab 1 Return 103 Return 3 Alt+D", {0x34, 0x42, 0x60}},
      {"101 Return 2 Return 101 Alt+A 3 Return 102 Return 2 Return 102 Alt+A 3 Alt+P 0 Return", {0x52, 0x40, 0}},
      {"101 Tab 1 Tab 102 Tab 2 Tab adams Tab 3 Tab", {0x60, 0x1E, 0}},
      {"101 Return Return 1 Return Return 102 Return Down Down Return", {0x06, 0x1E, 0}},
      {"101 Return 102 Return 2 Return 103 Return 3 Return", {0, 0, 0x60}, "101: no code\n102: typed as a code"},
      {"101 Return 1 102 Return 2 Return 103 Return 3 Return", {0, 0, 0x60}, "101: no code\n1102: typed as a code"},
      {"109 Return 1 Return 102 Return 2 Return", {0, 0x1E, 0}, "109: no such student"},
      {"109 Return 102 Return 2 Return", {0, 0x1E, 0}, "109: no such student"},
      {"109 Alt+A 102 Return 2 Return", {0, 0x1E, 0}, "109: no such student"},
      {"109 Alt+A 1 Alt+P 2 Return 102 Return 2 Return", {0, 0x1E, 0}, "109: no such student"},
      {"101 Tab 102 Tab 2 Tab 103 Tab 3 Tab 102 Tab Tab 1 Tab 2 Tab", {0, 0x16, 0x60}, "101: no code"},
      {"101 Return 7 Return 102 Return 2 Return", {0, 0x1E, 0}, "101: no code 7"},
      {"102 Return 2 Return 101 Return 11 Return 1 Return 101 Alt+A 1 Return", {0x04, 0x1E, 0}, "11: typed as a code"},
      {"berg, Space j Return 1 Return 103 Return 3 Return", {0, 0, 0x60}, "berg, j: several match"},
      {"berg, Space j Return 1 Return berg, Space jo Return 1 Return", {0, 0x06, 0}},
      {"berg Return 1 Return berg Return 1 Return 102 Alt+A 1 Alt+P 2 Return", {0, 0x16, 0}, "berg: several match"}};
  int day = 3;
  for (const auto& c : cases)
    for (const UiScript::Speed speed : UiScript::speeds) {
      openDay(std::to_string(++day).c_str()).stream(c.keys, speed);
      if (!std::string_view(c.keys).ends_with("Alt+D")) ui.key("Esc");
      if (*c.notEntered) ui.answer(c.notEntered);
      EnterDailyAttendanceWin();
      for (int n = 0; n < 3; ++n) EXPECT_EQ(std::max(codeOf(Adams + n, day), 0), c.codes[n]) << c.keys << ' ' << n;
      EXPECT_LE(codeOf(Cruz + 1, day), 0) << c.keys;
    }
}

TEST_F(EnterAttendance, AClickOnALineThatEndsATypedCodeMeansThatLineAlsoInALongList) {
  std::string typed;
  for (int line = 0; line < 40; ++line) typed += "109 Return ";
  openDay("3").stream(typed + "101 Return 1 Return 102 Return 1 Return 103 Return 3", UiScript::OneByOne);
  ui.row(entries, 40).row(allDay, AbsU).key("Esc").answer("109: no such student");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(0x1E, 0x06, 0x60));
}

TEST_F(EnterAttendance, AClickNamesTheStudentInBothLists) {
  store(Adams, {{3, 0x06}});
  openDay("3").stream("109 Return 103 Return 1 Return", UiScript::OneByOne).row(entries, 0).row(allDay, TdyE);
  ui.check([&] { EXPECT_EQ(codeOf(Adams, 3), 0x60); }).row(entries, 2).stream("2 Return", UiScript::OneByOne);
  ui.check([&] { EXPECT_EQ(codeOf(Cruz, 3), 0x1E); }).row(entries, 1).row(allDay, AbsU).answer("Find a student first.");
  ui.row(students, 1).stream("3 Return", UiScript::OneByOne).row(students, 0).row(allDay, AbsU);
  ui.stream("103 Return 4 Return", UiScript::OneByOne).key("Esc").answer("109: no such student");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(0x1E, 0x60, 0x78));
}

TEST_F(EnterAttendance, BehindAClickALongerTextIsTheNextNumber) {  // the click only looked at the student
  for (int day = 3; const UiScript::Speed speed : UiScript::speeds) {
    openDay(std::to_string(day).c_str()).row(students, 0).stream("102", speed).row(allDay, AbsU).row(entries, 0);
    ui.stream("103 Return 3 Return", speed).key("Esc");
    EnterDailyAttendanceWin();
    EXPECT_THAT((std::array{codeOf(Adams, day), codeOf(Berg, day), codeOf(Cruz, day)}), ElementsAre(0, 0x1E, 0x60));
    ++day;
  }
}

TEST_F(EnterAttendance, AStudentWhoCannotBeEnteredCostsNoKeysOfTheNext) {
  store(Adams, {{3, NonmemberDay}});
  otherDeskHolds(Berg);
  openDay("3").stream("101 Return 1 Return 102 Return 1 Return 103 Return 1 Return", UiScript::AllAtOnce);
  ui.check([&] {
    EXPECT_THAT(ui.rows(entries),
                ElementsAre(HasSubstr("nonmember"), HasSubstr("is being changed"), HasSubstr("Cruz")));
    otherDesk("COMMIT");
  });
  ui.stream("102 Return 1 Return 102 Return 2 Return", UiScript::OneByOne);
  ui.check([&] { EXPECT_THAT(ui.rows(entries)[3], AllOf(HasSubstr("Abs Ex"), HasSubstr("(replaced)"))); });
  ui.key("Esc").answer("101: nonmember on this day");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(NonmemberDay, 0x1E, 0x06));
}

TEST_F(EnterAttendance, ListsTheDayAndWritesClicksAtOnce) {
  DayCodes fortnight;
  for (int day = 1; day <= 15; ++day) fortnight.push_back({day, day % 2 ? 0x06 : 0x1E});
  store(Adams, {{15, 0x01}});
  store(Berg, fortnight);
  store(Cruz, {{15, NonmemberDay}});
  openDay("15").check([&] {
    EXPECT_THAT(ui.rows(entries), ElementsAre(AllOf(HasSubstr("Berg"), HasSubstr("Abs Ex"), HasSubstr("*"))));
    EXPECT_EQ(ui.text(legend), "* 15 Days of Absence");
  });
  ui.row(allDay, AbsE).row(morning, TdyU).check([&] { EXPECT_EQ(codeOf(Adams, 15), 0x4B); });
  ui.type("c").key("Return").check([&] { EXPECT_EQ(ui.text(legend), ""); });
  ui.row(allDay, AbsE).answer("Cruz, Jo\n\nStudent is marked as nonmember for this day");
  ui.row(students, 1).row(allDay, Pres).click(OK);
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 15), codeOf(Berg, 15), codeOf(Cruz, 15)}), ElementsAre(0x4B, 0, NonmemberDay));
}

TEST_F(EnterAttendance, KeepsWhatTheOtherDeskWroteAndSurvivesAFailure) {
  otherDeskHolds(Adams);
  openDay("2").row(allDay, AbsE).check([&] {
    EXPECT_THAT(ui.rows(entries), ElementsAre(HasSubstr("is being changed")));
    otherDesk("COMMIT");
  });
  ui.stream("101 Return 1 Return", UiScript::OneByOne).check([&] { failOnce("INSERT"); });
  ui.stream("101 Return 2 Return", UiScript::OneByOne).answer("").check([&] {
    EXPECT_EQ(ui.rows(entries).size(), 2u);
  });
  ui.click(OK);
  EnterDailyAttendanceWin();
  EXPECT_EQ(codeOf(Adams, 2), 0x06);
  EXPECT_EQ(codeOf(Adams, 9), 0x04);

  SessionPrivileges.Attendance = 2;
  openDay("2").check([&] { EXPECT_TRUE(ui.visible(readOnly)); });
  ui.stream("101 Return 2 Return", UiScript::OneByOne).answer("read-only privileges").click(OK);
  EnterDailyAttendanceWin();
}

TEST_F(EnterAttendance, WhatAnotherDeskHasEnteredIsNotReplacedUnseen) {
  const auto othersEnter = [this](std::uint32_t stuRefNum, int code) {
    otherDesk(Fmt("REPLACE INTO %s (StuRefNum,DayNumber,AttendanceValue) VALUES (%u,3,%d)",
                  SqlName(names::Attendance).c_str(), stuRefNum, code));
  };
  openDay("3").check([this] { otherDeskHolds(Adams); });  // selected, but not chosen
  ui.type("101").key("Return").check([=, this] {
    othersEnter(Adams, 0x06);
    otherDesk("COMMIT");
    othersEnter(Berg, 0x06);
  });
  ui.stream("2 Return 102 Return 2 Return", UiScript::OneByOne).check([&] {
    EXPECT_THAT(ui.rows(entries),
                ElementsAre(HasSubstr("another user has Abs E"), AllOf(HasSubstr("Abs Ex"), HasSubstr("(replaced)")),
                            HasSubstr("Abs Un")));
  });
  ui.key("Esc").answer("101: another user has Abs E");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3)}), ElementsAre(0x06, 0x1E));

  othersEnter(Adams, 0);
  openDay("3").type("101").key("Return").check([=] { othersEnter(Adams, ComposeAttDayCode({.am = AbsE})); });
  ui.row(afternoon, AbsU).key("Esc");  // the other half of the day
  EnterDailyAttendanceWin();
  EXPECT_EQ(codeOf(Adams, 3), ComposeAttDayCode({AbsE, AbsU}));
}

TEST_F(EnterAttendance, WhoIsCalledAwayBeforeTheCodeKeepsNobodyFromTheStudent) {
  other.setLockWait(errors, 0);
  openDay("3").type("101").key("Return");
  ui.check([this] { otherDeskHolds(Adams); }).check([this] { otherDesk("COMMIT"); });
  ui.stream("1 Return", UiScript::OneByOne).key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_EQ(codeOf(Adams, 3), 0x06);
}

// The school was closed this morning, and another user has postponed day 3.
TEST_F(EnterAttendance, NoAbsenceGoesToAnotherDateThanTheWindowShows) {
  openDay("3").check([&] {
    otherDesk("UPDATE " + SqlName(names::DayNames) + " SET DayDate=DATE_ADD(DayDate,INTERVAL 7 DAY) WHERE DayNumber=3");
  });
  ui.stream("101 Return 1 Return", UiScript::OneByOne)
      .answer("Another user has changed the school calendar.  Day # 3 is now")
      .click(OK);
  EnterDailyAttendanceWin();
  EXPECT_LE(codeOf(Adams, 3), 0);
}

class EditAttendance : public EditingSchool {
 protected:
  static constexpr ItemId add = 1001, drop = 1002, save = 1061, clear = 1062, location = 1101, find = 1102,
                          dayList = 2601;
  int storedCode(std::uint32_t stuRefNum, int slot) {
    return committed(names::AttCodes, "AttendanceCode", Fmt("StuRefNum=%u AND CodeNum=%d", stuRefNum, slot));
  }
};

TEST_F(EditAttendance, SavesDaysAndStatusChangesOfEachStudent) {
  store(Adams, {{2, 0x01}});
  store(Berg, {{255, NonmemberDay}}, {.AttCodes = {199}});
  ui.row(dayList, 1).row(allDay, TdyE).row(morning, AbsU).type(location, "100").row(dayList, 0);
  ui.answer("from 0 to 99").type("7").row(dayList, 0).stream("5 Return", UiScript::OneByOne).check([&] {
    EXPECT_FALSE(ui.visible(location) || ui.enabled(add));
  });
  ui.click(OK).answer("Save changes?", "Yes").answer("don't match", "Yes");
  ui.row(dayList, 1).click(add).pick(2701, 2).click(save).check([&] {
    EXPECT_EQ(codeOf(Adams, 2), 0x2D);
    EXPECT_EQ(storedCode(Adams, 1), 200 + EntryCode().at(2));
    EXPECT_EQ(committed(names::AttLastLocation, "LastLocation", "StuRefNum=1"), 7);
    EXPECT_FALSE(ui.enabled(save));
  });
  ui.key("PgDown").answer("The Drop Code '99' for day #254 is not valid.").click(drop);
  ui.click(find).key("PgUp").answer("Save changes?", "Yes");
  ui.click(clear).answer("erases all", "Yes").click(OK).answer("Save changes?", "No");
  EditAttendanceWin_Open();
  EXPECT_EQ(storedCode(Berg, 1), 100 + WithdrawalCode().standardCode());
  EXPECT_EQ(codeOf(Adams, 1), NonmemberDay);
}

TEST_F(EditAttendance, TakesDayAfterDay) {
  struct {
    const char* keys;
    DayCodes codes;
  } const cases[] = {{"12 Return 2 Return 13 Return 3 Return 1 Return 4 Return", {{1, 0x78}, {12, 0x1E}, {13, 0x60}}},
                     {"1 Return Abs Space E Return 2 Return abs Space e Return", {{1, 0x06}, {2, 0x06}}},
                     {"1 Alt+A 1 Return 2 Alt+P 2 Return 3 Alt+A 1 Alt+P 2 Return", {{1, 0x04}, {2, 0x12}, {3, 0x16}}},
                     {"4 Return Return 2 Return Return 5 Return Down Down Return", {{4, 0x1E}, {5, 0x1E}}},
                     {"4 Tab 2 Tab 5 Tab 1 Tab 2 Tab 3", {{2, 0x60}, {4, 0x1E}, {5, 0x06}}}};
  for (const auto& c : cases)
    for (const UiScript::Speed speed : UiScript::speeds) {
      store(Adams, {});
      ui.stream(Fmt("101 Down %s Alt+S", c.keys), speed).key("Esc");
      EditAttendanceWin_Open();
      DayCodes stored;
      for (int day = 1; day <= SchoolDayCount; ++day)
        if (const int code = codeOf(Adams, day); code > 0) stored.emplace_back(day, code);
      EXPECT_EQ(stored, c.codes) << c.keys;
    }
}

TEST_F(EditAttendance, RefusesWhatIsNoDayOrNoCode) {
  for (const UiScript::Speed speed : {UiScript::AllAtOnce, UiScript::OneByOne}) {
    store(Adams, {});
    ui.stream("Down 12 Return 9 Return 14 Return 1 Return", speed)
        .answer("\"9\" can't be used")
        .stream("2 Return", speed);
    ui.stream("13 Return 14 Return 1 Return", speed).answer("The codes are 0 to 5.").stream("1 Return", speed);
    ui.stream("999 Return 1 Return", speed).answer("\"999\" was not found").stream("15 Return 3 Return", speed);
    ui.row(dayList, 13).stream("16", speed).row(allDay, AbsU).answer("The codes are 0 to 5.").key("Alt+S").key("Esc");
    EditAttendanceWin_Open();
    EXPECT_THAT((std::array{codeOf(Adams, 12), codeOf(Adams, 13), codeOf(Adams, 14), codeOf(Adams, 15)}),
                ElementsAre(0x1E, 0x06, 0, 0x60));
  }
}

TEST_F(EditAttendance, AClickNamesTheDayForTheNextCode) {
  for (const UiScript::Speed speed : UiScript::speeds) {
    store(Adams, {});
    ui.row(dayList, 3).stream("1 Return 6 Return 2 Return", speed).row(dayList, 7).row(allDay, TdyE);
    ui.stream("10 Return 1 Return", speed).row(dayList, 3).stream("PgDown Return 2 Return Alt+S", speed);
    ui.check([&] { EXPECT_EQ(ui.text(2501), "Adams, Jo"); }).key("Esc");
    EditAttendanceWin_Open();
    EXPECT_THAT((std::array{codeOf(Adams, 4), codeOf(Adams, 6), codeOf(Adams, 8), codeOf(Adams, 10)}),
                ElementsAre(0x06, 0x1E, 0x60, 0x06));
    EXPECT_GT(committed(names::Attendance, "MAX(DayNumber)", "StuRefNum=1 AND AttendanceValue=30"), 10);
  }
}

TEST_F(EditAttendance, BehindAPageKeyNobodyTypesForAnotherDay) {
  struct {
    int row;
    ItemId from, to;
  } const cases[] = {{0, add, add}, {4, add, find}, {4, location, location}};
  for (const auto& c : cases) {
    ui.row(dayList, c.row).check([=] { DlgItem_SelectText(c.from); }).key("PgDown");
    ui.check([=] { EXPECT_EQ(DlgItem_WithFocus(), c.to) << c.row << ' ' << c.from; }).key("PgUp");
  }
  ui.click(OK);
  EditAttendanceWin_Open();
}

TEST_F(EditAttendance, KeepsTheEditsWhenTheyCannotBeSaved) {
  otherDeskHolds(Berg);
  ui.row(dayList, 4).row(afternoon, AbsE).check([&] { failOnce("INSERT"); });
  ui.click(OK).answer("Save changes?", "Yes").answer("").check([&] {
    EXPECT_EQ(codeOf(Adams, 5), 0);
    TestDatabase_KillConnection(SqlDefaultConnection);
  });
  ui.key("PgDown").answer("Save changes?", "Yes");
  ui.row(dayList, 3).row(allDay, AbsU).click(OK).answer("Save changes?", "Yes");
  ui.answer("Your changes have not been saved").click(OK).answer("Save changes?", "No");
  EditAttendanceWin_Open();
  EXPECT_EQ(codeOf(Adams, 5), 0x02);
}

TEST_F(EditAttendance, TheNextKeyTakesAStudentWhomAnotherDeskHasLeft) {
  constexpr ItemId readOnly = 2508;
  otherDeskTakes(names::Attendance, Adams);
  ui.row(allDay, AbsE).answer("localhost has it open").check([&] {
    EXPECT_TRUE(ui.visible(readOnly));
    store(Adams, {{2, 0x06}});
    otherDesk("DO RELEASE_ALL_LOCKS()");
  });
  ui.row(allDay, AbsE).answer("Someone else has changed this student").check([&] {
    EXPECT_FALSE(ui.visible(readOnly));
    EXPECT_THAT(ui.rows(dayList)[1], HasSubstr("Abs E"));
  });
  ui.row(allDay, AbsE).click(save).click(OK);
  EditAttendanceWin_Open();
  EXPECT_THAT((std::array{codeOf(Adams, 1), codeOf(Adams, 2)}), ElementsAre(0x06, 0x06));
}

TEST_F(EditAttendance, ReplacesOnlyTheDaysThatWereChangedHere) {
  const auto othersEnter = [this](int day) {
    otherDesk(Fmt("REPLACE INTO %s (StuRefNum,DayNumber,AttendanceValue) VALUES (1,%d,30)",
                  SqlName(names::Attendance).c_str(), day));
  };
  other.setLockWait(errors, 0);
  store(Adams, {{9, 0x06}});
  ui.click(clear).answer("erases all", "No").check([&] { EXPECT_FALSE(ui.enabled(save)); });
  ui.row(dayList, 4).row(allDay, AbsE).check([=] { othersEnter(72); }).click(save);
  ui.row(dayList, 5).row(allDay, AbsE).check([=] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    othersEnter(6);
  });
  ui.click(save);
  ui.answer("changed this student's attendance", "No").click(OK);
  EditAttendanceWin_Open();
  EXPECT_THAT((std::array{codeOf(Adams, 5), codeOf(Adams, 6), codeOf(Adams, 72)}), ElementsAre(0x06, 0x1E, 0x1E));
}

TEST(EditedYear, LeavesEachCodeToItsChange) {
  AttendanceRec record{.AttCodes = {104, 224, 108}};  // the first withdrawal was undone
  std::fill(record.AttendanceValue.begin() + 120, record.AttendanceValue.end(), NonmemberDay);
  attendance::EditedYear year(record);
  year.mark(84, {AbsE, AbsE});
  EXPECT_EQ(year.record().AttCodes, record.AttCodes);
  year.mark(20, {Nonm, Nonm});  // without codes
  EXPECT_EQ(attendance::EditedYear(year.record()).days[119].withdrawal, 8);
}

TEST(EditedYear, KeepsTwentyOfTooManyStatusChanges) {
  AttendanceRec record;
  for (int day = 1; day < 22; day += 2) record.AttendanceValue[day] = NonmemberDay;
  record.AttCodes.fill(105);
  attendance::EditedYear year(record);
  EXPECT_THAT(year.statusChangeProblems(), ElementsAre(HasSubstr("don't match"), HasSubstr("20 status changes.")));
  year.days[20].withdrawal = year.days[22].entry = 9;
  EXPECT_THAT(year.statusChangeProblems(), ElementsAre(HasSubstr("20 status change codes")));
  EXPECT_EQ(year.record().AttCodes.back(), 205);
}
}  // namespace
