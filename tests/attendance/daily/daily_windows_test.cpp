#include "attendance/daily/edit_attendance_window.h"
#include "attendance/daily/edited_year.h"
#include "attendance/daily/enter_attendance_window.h"
#include "attendance/editing_school.h"
#include "session/codes/entry_codes.h"
#include "support/fixed_clock.h"

using testing::AllOf, testing::ElementsAre, testing::HasSubstr;

namespace {
constexpr ItemId allDay = 2602, morning = 2603, afternoon = 2604;

class EnterAttendance : public EditingSchool {
 protected:
  static constexpr ItemId legend = 2502, students = 2601, entries = 2605, readOnly = 2703;
  UiScript& openDay(const char* day) { return ui.type(day).key("Return"); }
};

TEST_F(EnterAttendance, TakesThirtyAbsencesTypedAhead) {
  constexpr int count = 30;
  for (int n = 0; n < count; ++n) enroll(student(Fmt("Young %d", n).c_str(), 9));
  openDay("3").atOnce(5 * count + 14);
  for (int n = 0; n < count; ++n) ui.type(std::to_string(104 + n)).key("Return").type(std::to_string(1 + n % 4));
  ui.type("be").key("Alt+A").type("4").type("cr").key("Alt+P").type("2").type("1019").key("Return").type("2");
  ui.check([&] {
    EXPECT_EQ(ui.rows(entries).size(), count + 3u);
    EXPECT_THAT(ui.rows(entries).back(), AllOf(HasSubstr("1019"), HasSubstr("Not entered")));
    for (int n = 0; n < count; ++n) EXPECT_EQ(codeOf(4 + n, 3), (std::array{0x06, 0x1E, 0x60, 0x78}[n % 4])) << n;
  });
  ui.key("Esc").answer("1019: no such student");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(0, 0x48, 0x12));
}

TEST_F(EnterAttendance, ShowsWhatOtherDesksEnterMeanwhile) {
  store(Berg, {{3, 0x06}});
  openDay("3").type("101").key("Alt+A").type("1").check([&] {  // a half that waits for the other one
    store(Cruz, {{3, 0x1E}});
    store(Berg, {});
  });
  for (int pause = 0; pause < 10; ++pause) ui.idle();
  ui.check([&] {
    EXPECT_THAT(ui.rows(entries), ElementsAre(HasSubstr("(replaced) | Abs Ex"), HasSubstr("101 | Adams"),
                                              AllOf(HasSubstr("102 | Berg"), HasSubstr("Pres | Pres")),
                                              AllOf(HasSubstr("103 | Cruz"), HasSubstr("Abs Un | Abs Un"))));
  });
  ui.row(allDay, AbsE);  // and they see what was clicked here
  for (int pause = 0; pause < 10; ++pause) ui.idle();
  ui.check([&] { EXPECT_EQ(codeOf(Adams, 3), 0x06); }).key("Esc");
  EnterDailyAttendanceWin();
}

TEST_F(EnterAttendance, FollowsOtherDesksWhoGiveNumbers) {
  openDay("3").check([&] {
    const std::string students = SqlName(names::Students);
    otherDesk("UPDATE " + students + " SET StudentID=109 WHERE StuRefNum=2");
    otherDesk("UPDATE " + students + " SET StudentID=102, LastName='Aas' WHERE StuRefNum=3");
  });
  for (int pause = 0; pause < 120; ++pause) ui.idle();
  ui.type("102").key("Return").type("1").key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(0, 0, 0x06));
}

TEST_F(EnterAttendance, AFormerNumberMarksNobody) {
  openDay("3").check([&] {
    const std::string students = SqlName(names::Students);
    otherDesk("UPDATE " + students + " SET StudentID=109 WHERE StuRefNum=2");
    otherDesk("UPDATE " + students + " SET StudentID=102 WHERE StuRefNum=3");
  });
  ui.type("102").key("Return").type("1").answer("has another number now: 109.\n\nNothing has been changed.");
  ui.type("102").key("Return").type("1").key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(0, 0x06));
}

TEST_F(EnterAttendance, TheNextNumberIsNeverACode) {
  enroll(student("Dahl", 9));
  StudentSummaryRecord fourth = MemoryList[MemList_FindStudent(4)];
  fourth.StudentID = 4;
  MemList_Put(MemList_FindStudent(4), fourth);
  enroll(student("Ebel", 9));
  StudentSummaryRecord fifth = MemoryList[MemList_FindStudent(5)];
  fifth.StudentID = 14;
  MemList_Put(MemList_FindStudent(5), fifth);
  struct {
    const char* keys;
    std::array<int, 3> codes;
    const char* notEntered = "";
  } const cases[] = {{"101 Return 1 102 Return 2 103 Return 3", {0x06, 0x1E, 0x60}},
                     {"Return 101 Return 1 Return 102 Return 2 Return 103 Return 3 Return", {0x06, 0x1E, 0x60}},
                     {"101 Tab 1 Tab 102 Tab 2 Tab 103 Tab 3", {0x06, 0x1E, 0x60}},
                     {"101 Return a Return 102 Return t 103 Return Down 101 Return 0", {0, 0x60, 0x06}},
                     {"101 Return 7 Return 102 Return au Return 103 Return 3",
                      {0, 0, 0x60},
                      "101: no code\n102: no code\nAu: no such student"},
                     {"101 Return 12 Return 102 Return 2 Return", {0x06, 0x1E, 0}, "2: no such student"},
                     {"101 Tab Tab 102 Tab 2 Tab 103 Tab 3 Tab", {0, 0x1E, 0x60}, "101: no code"},
                     {"101 Tab Tab 1 Tab 102 Tab a Tab 103 Tab 3", {0x04, 0x06, 0x60}},
                     {"101 Return 1 109 Return t Return 102 Return 2",
                      {0x06, 0x1E, 0},
                      "109: no such student.  The 1 before it was taken as the code of 101"},
                     {"101 Return 4 3 Alt+S 102 Return 2",
                      {0x78, 0x1E, 0},
                      "3: no such student.  The 4 before it was taken as the code of 101"},
                     {"101 Return 102 Return 2 103 Return 3", {0, 0x1E, 0x60}, "101: no code"},  // who was interrupted
                     {"101 Return Berg Return 2 103 Return 3", {0, 0x1E, 0x60}, "101: no code"},
                     {"101 Return 1 102 Return", {0x06, 0, 0}, "102: no code"},
                     {"101 Return 1 109 Return", {0x06, 0, 0}, "109: no such student"},
                     {"101 Return 1 102 Return 2 101 Return", {0x06, 0x1E, 0}},  // who looks his code up
                     {"101 Return 102 Alt+P 2 103 Return 3", {0, 0x12, 0x60}, "101: no code"},
                     {"101 Tab Tab 1 Tab 4 Tab 102 Tab 2", {0x34, 0x1E, 0}},
                     {"101 Tab Tab 1 Tab 3 Tab 102 Tab 2 Tab", {0x24, 0x1E, 0}},
                     {"101 Tab Tab 4 Tab 3 Tab 102 Tab 2 Tab", {0x68, 0x1E, 0}},
                     {"101 Tab Tab 1 Tab 2", {0x16, 0, 0}},
                     {"101 Return 1 Backspace 2 102 Alt+P 2 Backspace 1 103 Return 3", {0x1E, 0x02, 0x60}},
                     {"101 Return 1 Return Backspace 2 Return 102 Tab 2 Tab Backspace 3", {0x1E, 0x60, 0}},
                     {"101 Tab Tab t Tab a Tab 102 Tab 2", {0x42, 0x1E, 0}},
                     {"101 Tab Tab 1 Tab Tab 102 Tab 2", {0x04, 0x1E, 0}},
                     {"101 Tab Tab Tab 2 102 Tab 3 103 Return 1", {0x12, 0x60, 0x06}},
                     {"101 Tab Tab Tab 1 4 Return 2 102 Return 3", {0, 0x60, 0}, "14: may be the code 1 and then 4"}};
  int day = 3;
  for (const auto& c : cases)
    for (const UiScript::Speed speed : {UiScript::AllAtOnce, UiScript::OneByOne}) {
      openDay(std::to_string(++day).c_str()).stream(c.keys, speed).key("Esc");
      if (*c.notEntered) ui.answer(c.notEntered);
      EnterDailyAttendanceWin();
      for (int n = 0; n < 3; ++n) EXPECT_EQ(std::max(codeOf(Adams + n, day), 0), c.codes[n]) << c.keys << ' ' << n;
    }
}

TEST_F(EnterAttendance, ACodeGoesToWhomWasClickedLast) {
  store(Adams, {{3, 0x06}});
  openDay("3").type("103").key("Return").row(entries, 0).row(allDay, AbsU).row(students, 1).type("3");
  ui.type("103").key("Return").row(entries, 0).type("4");
  ui.stream("103 Return", UiScript::OneByOne).row(allDay, AbsU).stream("Backspace 1", UiScript::OneByOne).key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(0x78, 0x60, 0x06));
}

TEST_F(EnterAttendance, ACodeGoesToTheFirstOfAFamilyOnlyAfterALook) {
  StudentSummaryRecord sister = student("Berg", 9);
  sister.FirstName = "Zoe";
  enroll(sister);
  openDay("3").stream("berg Return 1 101 Return 2", UiScript::OneByOne).key("Esc");
  ui.answer("berg: several names begin so");
  EnterDailyAttendanceWin();
  openDay("4").stream("berg", UiScript::OneByOne).idle().stream("Return 1", UiScript::OneByOne).key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Berg, 4)}), ElementsAre(0x1E, 0, 0x06));
  openDay("5").stream("101 Return 2 berg", UiScript::OneByOne).row(students, 2).type("1").key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 5), codeOf(Berg, 5), codeOf(Cruz + 1, 5)}), ElementsAre(0x1E, 0, 0x06));
}

TEST_F(EnterAttendance, AStudentWhoCannotBeEnteredCostsNoKeysOfTheNext) {
  store(Adams, {{3, NonmemberDay}});
  otherDeskHolds(Berg);
  openDay("3").atOnce(9);
  for (const char* number : {"101", "102", "103"}) ui.type(number).key("Return").type("1");
  ui.check([&] {
    EXPECT_THAT(ui.rows(entries),
                ElementsAre(HasSubstr("nonmember"), HasSubstr("Another user has"), HasSubstr("Cruz")));
    otherDesk("COMMIT");
  });
  for (const char* code : {"1", "2"}) ui.type("102").key("Return").type(code);
  ui.check([&] { EXPECT_THAT(ui.rows(entries)[3], AllOf(HasSubstr("Abs Ex"), HasSubstr("(replaced)"))); });
  ui.key("Esc").answer("101: nonmember on this day");
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Cruz, 3)}), ElementsAre(NonmemberDay, 0x1E, 0x06));
}

TEST_F(EnterAttendance, ListsTheDayAndWritesClicksWhenTheCodesAreLeft) {
  DayCodes fortnight;
  for (int day = 1; day <= 15; ++day) fortnight.push_back({day, day % 2 ? 0x06 : 0x1E});
  store(Adams, {{15, 0x01}});
  store(Berg, fortnight);
  store(Cruz, {{15, NonmemberDay}});
  openDay("15").check([&] {
    EXPECT_THAT(ui.rows(entries), ElementsAre(AllOf(HasSubstr("Berg"), HasSubstr("Abs Ex"), HasSubstr("*"))));
    EXPECT_EQ(ui.text(legend), "* 15 Days of Absence");
  });
  ui.row(allDay, AbsE).row(morning, TdyU).check([&] { EXPECT_EQ(codeOf(Adams, 15), 0x01); });
  ui.type("c").check([&] { EXPECT_EQ(ui.text(legend), ""); });
  ui.row(allDay, AbsE).answer("Cruz, Jo\n\nStudent is marked as nonmember for this day");
  ui.key("Up").row(allDay, Pres).click(OK);
  EnterDailyAttendanceWin();
  EXPECT_THAT((std::array{codeOf(Adams, 15), codeOf(Berg, 15), codeOf(Cruz, 15)}), ElementsAre(0x4B, 0, NonmemberDay));
}

TEST_F(EnterAttendance, KeepsWhatTheOtherDeskWroteAndSurvivesAFailure) {
  otherDeskHolds(Adams);
  openDay("2").check([&] { EXPECT_TRUE(ui.visible(readOnly)); });
  ui.row(allDay, AbsE).key("Return").answer("in use").check([&] { otherDesk("COMMIT"); });
  ui.type("101").key("Return").type("1").check([&] { failOnce("INSERT"); });
  ui.type("101").key("Return").type("2").answer("").check([&] { EXPECT_EQ(ui.rows(entries).size(), 1u); });
  ui.click(OK);
  EnterDailyAttendanceWin();
  EXPECT_EQ(codeOf(Adams, 2), 0x06);
  EXPECT_EQ(codeOf(Adams, 9), 0x04);

  SessionPrivileges.Attendance = 2;
  openDay("2").type("101").key("Return").type("2").answer("read-only privileges").click(OK);
  EnterDailyAttendanceWin();
}

TEST_F(EnterAttendance, WhatAnotherDeskHasEnteredIsNotReplacedUnseen) {
  const auto othersEnter = [this](std::uint32_t stuRefNum, int code) {
    otherDesk(Fmt("REPLACE INTO %s (StuRefNum,DayNumber,AttendanceValue) VALUES (%u,3,%d)",
                  SqlName(names::Attendance).c_str(), stuRefNum, code));
  };
  openDay("3").check([this] { otherDeskHolds(Adams); });  // who is selected, but not chosen
  ui.type("101").key("Return").check([=, this] {
    othersEnter(Adams, 0x06);
    otherDesk("COMMIT");
    othersEnter(Berg, 0x06);
  });
  ui.type("2").type("102").key("Return").type("2").check([&] {
    EXPECT_THAT(ui.rows(entries),
                ElementsAre(HasSubstr("another desk has Abs Ex"), AllOf(HasSubstr("Abs Ex"), HasSubstr("(replaced)")),
                            HasSubstr("Abs Un")));
  });
  ui.key("Esc").answer("101: another desk has Abs Ex");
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
  for (int pause = 0; pause < 10; ++pause) ui.idle();
  ui.check([this] { otherDeskHolds(Adams); }).check([this] { otherDesk("COMMIT"); }).type("1").key("Esc");
  EnterDailyAttendanceWin();
  EXPECT_EQ(codeOf(Adams, 3), 0x06);
}

// The school was closed this morning: another desk has put off day 3 and all that follow.
TEST_F(EnterAttendance, NoAbsenceGoesToAnotherDateThanTheWindowShows) {
  openDay("3").check([&] {
    otherDesk("UPDATE " + SqlName(names::DayNames) + " SET DayDate=DATE_ADD(DayDate,INTERVAL 7 DAY) WHERE DayNumber=3");
  });
  ui.type("101")
      .key("Return")
      .type("1")
      .answer("Another desk has changed the school calendar.  Day # 3 is now")
      .click(OK);
  EnterDailyAttendanceWin();
  EXPECT_LE(codeOf(Adams, 3), 0);
}

class EditAttendance : public EditingSchool {
 protected:
  static constexpr ItemId add = 1001, drop = 1002, save = 1061, clear = 1062, location = 1101, dayList = 2601;
  int storedCode(std::uint32_t stuRefNum, int slot) {
    return committed(names::AttCodes, "AttendanceCode", Fmt("StuRefNum=%u AND CodeNum=%d", stuRefNum, slot));
  }
};

TEST_F(EditAttendance, SavesDaysAndStatusChangesOfEachStudent) {
  store(Adams, {{2, 0x01}});
  store(Berg, {{255, NonmemberDay}}, {.AttCodes = {199}});
  ui.row(dayList, 1).row(allDay, TdyE).row(morning, AbsU).type(location, "100").row(dayList, 0);
  ui.answer("from 0 to 99").type("7").row(dayList, 0).key("Return").type("5").check([&] {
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
  ui.key("PgUp").answer("Save changes?", "Yes");
  ui.click(clear).answer("erases all", "Yes").click(OK).answer("Save changes?", "No");
  EditAttendanceWin_Open();
  EXPECT_EQ(storedCode(Berg, 1), 100 + WithdrawalCode().standardCode());
  EXPECT_EQ(codeOf(Adams, 1), NonmemberDay);
}

TEST_F(EditAttendance, TheNextDayIsNeverACode) {
  const FixedClock clock({2018, 2, 6, 9});  // the digits of a day are typed without a pause
  for (int day = 0; day < 170; ++day) days[day] = *days[0] + day * 86400;
  EXPECT_TRUE(SqlSucceeded(SqlWriteAll_DayNames(errors, days)));
  struct {
    const char *keys, *refusal;
    DayCodes codes;
  } const cases[] = {
      {"12 Return 2 Return 13 Return 3 14 Tab 1 Tab 15 Tab 9 Return",
       "codes are 0 to 5.",
       {{12, 30}, {13, 96}, {14, 6}}},
      {"21 Return 1 Return 22 Return Return 2 Return Return 23 Return 3", "", {{21, 6}, {22, 30}, {23, 96}}},
      {"31 Return 11 Return 32 Return 2", "the code 1 for day 31 and then day 1,", {}},  // typed twice
      {"32 Return 2 5 Return 1 6 Return 1", "the code 2 for day 32 and then day 5,", {}},
      {"34 Return 1 35 Return 2 36 Return 2 38 Return 1 40 Return 1",
       "",
       {{34, 6}, {35, 30}, {36, 30}, {38, 6}, {40, 6}}},
      {"56 Return 1 55 Return 1", "", {{56, 6}, {55, 6}}},
      {"109 Return 1 110 Return 1 111 Return 1", "", {{109, 6}, {110, 6}, {111, 6}}},
      {"33 Return 11 34 Return 2", "the code 1 for day 33 and then day 134,", {}},
      {"33 Return 112 Return 2", "the code 1 for day 33 and then day 12,", {}},  // forgotten
      {"33 Return 107 Return 2", "", {{107, 30}}},
      {"41 Tab Tab 42 Tab 3 Tab", "the code 4 for day 41 and then day 2,", {}},
      {"51 Tab Tab 1 Return 52 Tab 2", "", {{51, 4}, {52, 30}}},
      {"61 Tab Tab 3 Tab 2 Tab 62 Tab 2", "", {{61, 0x52}, {62, 30}}},
      {"71 Tab Tab 3 Tab 2", "", {{71, 0x52}}},
      {"72 Tab Tab 1 Tab 0 Tab 73 Tab 2", "", {{72, 4}, {73, 30}}},
      {"74 Tab Tab 1 Tab 2 54 Return 3", "", {{74, 0x16}, {54, 96}}},
      {"81 Tab Tab Tab 1 44 Return 2", "the code 1 for day 81 and then day 44,", {}},
      {"95 Return 3 94 Return 2 96 Return 2", "", {{95, 96}, {94, 30}, {96, 30}}},
      {"97 Return 2 999 Return 2", "school days are 1 to 170.", {{97, 30}}},
      {"66 Return 3 Backspace 2 27 Return 1", "the code 2 for day 66 and then day 27,", {}},
      {"99 Return 1 Backspace 2 100 Return 3", "", {{99, 30}, {100, 96}}},
      {"8 Return 1 9 Return 1 10 Return 1 11 Return 1", "", {{8, 6}, {9, 6}, {10, 6}, {11, 6}}},
      {"25 Return 2 27 Return 2", "", {{25, 30}, {27, 30}}},  // rather than 2 twice, and back to day 7
      {"16 Backspace 7 Return 2 19 Backspace 8 Return 2", "", {{17, 30}, {18, 30}}},
      {"101 Return 37 Backspace Backspace 2 12 Backspace Backspace 102 Return 3", "", {{101, 30}, {102, 96}}}};
  DayCodes meant;
  for (const auto& c : cases) {
    ui.stream(Fmt("Down %s", c.keys), UiScript::OneByOne);
    if (*c.refusal) ui.answer(c.refusal);
    ui.click(OK);
    if (!c.codes.empty()) ui.answer("Save changes?", "Yes");
    EditAttendanceWin_Open();
    meant.insert(meant.end(), c.codes.begin(), c.codes.end());
    for (int day = 1; day <= 120; ++day) {
      const auto code = std::ranges::find(meant, day, [](const auto& each) { return each.first; });
      EXPECT_EQ(std::max(codeOf(Adams, day), 0), code == meant.end() ? 0 : code->second) << c.keys << ": " << day;
    }
  }
}

TEST_F(EditAttendance, TheNextDayFollowsAClickedCode) {
  const FixedClock clock({2018, 2, 6, 9});
  for (int day = 0; day < 170; ++day) days[day] = *days[0] + day * 86400;
  EXPECT_TRUE(SqlSucceeded(SqlWriteAll_DayNames(errors, days)));
  ui.stream("Down 30 Return", UiScript::OneByOne).row(allDay, AbsE).stream("31 Return", UiScript::OneByOne);
  ui.row(allDay, AbsU).stream("4 Return 3 Return", UiScript::OneByOne);
  ui.stream("32", UiScript::OneByOne).row(morning, AbsE).stream("33", UiScript::OneByOne).click(drop);
  ui.click(OK).answer("Save changes?", "Yes").answer("don't match", "No");
  EditAttendanceWin_Open();
  EXPECT_THAT((std::array{codeOf(Adams, 30), codeOf(Adams, 31), codeOf(Adams, 4), codeOf(Adams, 32)}),
              ElementsAre(0x06, 0x1E, 0x60, 0x04));
}

TEST_F(EditAttendance, KeepsTheEditsWhenTheyCannotBeSaved) {
  otherDeskHolds(Berg);
  ui.row(dayList, 4).row(afternoon, AbsE).check([&] { failOnce("INSERT"); });
  ui.click(OK).answer("Save changes?", "Yes").answer("").check([&] {
    EXPECT_EQ(codeOf(Adams, 5), 0);
    TestDatabase_KillConnection(SqlDefaultConnection);
  });
  ui.key("PgDown").answer("Save changes?", "Yes");
  ui.row(dayList, 3).answer("Another user has it open").click(OK);
  EditAttendanceWin_Open();
  EXPECT_EQ(codeOf(Adams, 5), 0x02);
}

TEST_F(EditAttendance, AStudentIsFreeOnceAnotherDeskHasFinished) {
  constexpr ItemId readOnly = 2508;
  otherDeskHolds(Adams);
  ui.key("Alt+L").key("1").answer("Another user has it open").check([&] {
    EXPECT_TRUE(ui.visible(readOnly));
    otherDesk("COMMIT");
  });
  ui.idle()
      .answer("Someone else has changed this student")
      .check([&] { EXPECT_FALSE(ui.visible(readOnly)); })
      .key("1")
      .row(dayList, 1)
      .row(allDay, AbsE)
      .click(save)
      .click(OK);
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
  ui.check([=] { othersEnter(10); });
  for (int pause = 0; pause < 10; ++pause) ui.idle();
  ui.check([&] { EXPECT_THAT(ui.rows(dayList)[9], HasSubstr("Abs U")); });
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
