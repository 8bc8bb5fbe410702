#include "attendance/periods/edit/period_windows.h"
#include "attendance/daily/enter_attendance_window.h"
#include "attendance/periods/period_school.h"
#include "session/users.h"
#include "support/fixed_clock.h"

using testing::ElementsAre;

namespace {
class PeriodWindows : public PeriodSchool {
 protected:
  enum : ItemId { done = 1061, find = 1101, reasons = 1201, active = 2601, students, allDay, allDayReason = 2705 };
  UiScript& openDay3() { return ui.click(2402).type(1102, "3").click(OK); }
};

TEST_F(PeriodWindows, SaveMarksAndTheDaysCodeTogether) {
  mark(3, {{3, Berg, {0, 0xC0}}, {3, 999, {0x80}}});
  store(Berg, {{3, 0x1E}});
  openDay3().row(allDay, Pres).type(find, "cr").key("Return");
  ui.answer("entered \"Abs U\" for Berg, Jo on day # 3.  The class periods add up to \"Pres\"", "Yes")
      .answer("Cruz, Jo\n\nStudent is nonmember for this day.");
  ui.type(find, "ad").key("Return").row(allDay, AbsE).cell(reasons, {.row = 0, .col = 1}).click(allDayReason);
  ui.row(allDay + 2, TdyU).check([&] {
    EXPECT_THAT(ui.rows(active), ElementsAre(testing::HasSubstr("Adams")));
    failOnce("INSERT INTO " + SqlName(names::PeriodAttendance));
  });
  ui.click(done).answer("").answer("could not be saved", "No").check([&] { EXPECT_EQ(codeOf(Adams, 3), 0); });
  ui.click(done).click(Cancel);
  EditPeriodAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Adams, 3, 1), periodOf(Adams, 3, 2), periodOf(Adams, 3, 8), periodOf(Berg, 3, 1),
                          periodOf(999, 3, 0)}),
              ElementsAre(0xE001, 0x8001, 0, -1, 0x8000));
  EXPECT_EQ(halvesOf(static_cast<std::uint8_t>(codeOf(Adams, 3))), (Halves{AbsE, AbsE}));
  EXPECT_EQ(codeOf(Berg, 3), 0);
}

TEST_F(PeriodWindows, ReplaceADayThatTheOfficeHasEnteredOnlyWhenAsked) {
  constexpr int called = 0x06;  // ill all day
  struct {
    RightLevel attendance;
    const char* answer;  // null: there is no question
    int code;
  } const cases[] = {{RightLevel::MakeChanges, "No", called},
                     {RightLevel::ReadOnly, nullptr, called},
                     {RightLevel::MakeChanges, "Yes", 0}};
  store(Berg, {{3, called}});
  mark(3, {{3, Berg, {0, 0xC0}}});
  for (int n = 0; const auto& c : cases) {
    SessionPrivileges.Attendance = static_cast<std::uint8_t>(c.attendance);
    openDay3().row(allDay + 1, n++ % 2 ? AbsU : AbsE).click(done);
    if (c.answer) ui.answer("The office has entered \"Abs E\" for Berg", c.answer);
    ui.click(Cancel);
    EditPeriodAttendanceCommand();
    EXPECT_EQ(codeOf(Berg, 3), c.code) << n;
  }
  EXPECT_EQ(periodOf(Berg, 3, 1), 0xE000);
}

TEST_F(PeriodWindows, KeepMarksOfPeriodsThatAreNotShown) {
  mark(3, {{3, Berg, {0, 0xC0, 0, 0, 0, 0, 0, 0, 0xE0}}});
  openDay3().row(allDay, Pres).click(done).click(Cancel);
  EditPeriodAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Berg, 3, 1), periodOf(Berg, 3, 8)}), ElementsAre(0, 0xE000));
}

TEST_F(PeriodWindows, LeaveANonmembersCodeAndAddDays) {
  mark(3, {{3, Cruz, {0, 0xC0}}});
  ui.click(2402).type(1102, "10844").click(2401).type(find, "cr").click(OK);
  ui.row(allDay, AbsU).type(find, "5").key("Return").row(allDay + 4, TdyE);
  ui.cell(reasons, {.row = 0, .col = 1}).row(allDay + 4, TdyE).click(allDayReason + 4).click(done).click(Cancel);
  EditPeriodAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Cruz, 3, 7), codeOf(Cruz, 3), periodOf(Cruz, 5, 4), periodOf(Cruz, 5, 3)}),
              ElementsAre(0xC000, NonmemberDay, 0xA001, 0));
}

TEST_F(PeriodWindows, TakeStudentAfterStudent) {
  constexpr int absE = 0xE000, absU = 0xC000, tdyE = 0xA000;
  struct {
    const char* keys;
    std::array<int, 4> marks;  // of Adams in periods 0 and 1, then of Berg
  } const cases[] = {{"101 Return 1 Return 102 Return 2 Return", {absE, absE, absU, absU}},
                     {"101 Return 1 Right 2 Return 102 Return 2", {absU, absE, absU, absU}},
                     {"101 Return 1 Tab 2 Tab 3 Return 102 Alt+L 2 Return", {absU, tdyE, absU, absU}},
                     {"101 Return Return 1 Return Return berg Tab abs Space u Return", {absE, absE, absU, absU}},
                     {"101 Return 2 Return 101 Return 1 Return Down Return 2 Return", {absE, absE, absU, absU}},
                     {"Return 101 Return Down Return 102 Return Down Down Return", {absE, absE, absU, absU}}};
  int day = 3;
  for (const auto& c : cases)
    for (const UiScript::Speed speed : UiScript::speeds) {
      ui.click(2402).type(1102, std::to_string(++day)).click(OK).stream(c.keys, speed).key("Alt+D").click(Cancel);
      EditPeriodAttendanceCommand();
      const std::array marks{periodOf(Adams, day, 0), periodOf(Adams, day, 1), periodOf(Berg, day, 0),
                             periodOf(Berg, day, 1)};
      EXPECT_EQ(marks, c.marks) << c.keys;
    }
  for (const UiScript::Speed speed : UiScript::speeds) {  // day after day of one student
    ui.click(2401).type(find, "cruz").click(OK).stream("12 Return 1 Return 21 Return 2 Return", speed);
    ui.stream("3 Return 3 Return", UiScript::OneByOne).answer("Student is a nonmember").click(done).click(Cancel);
    EditPeriodAttendanceCommand();
    EXPECT_THAT((std::array{periodOf(Cruz, 12, 0), periodOf(Cruz, 21, 0), periodOf(Cruz, 3, 0)}),
                ElementsAre(absE, absU, -1));
  }
}

TEST_F(PeriodWindows, RefuseWhatIsNobodyOrNoMark) {
  for (const UiScript::Speed speed : {UiScript::AllAtOnce, UiScript::OneByOne}) {
    openDay3()
        .stream("109 Return 1 Return", speed)
        .answer("\"109\" was not found")
        .stream("101 Return 102 Return", speed);
    ui.answer("The codes are 0 to 4.").stream("2 Return 102 Return 7 Return", speed).answer("0 to 4.");
    ui.stream("1 Return 101 Return 102", speed).row(allDay, TdyE).answer("0 to 4.").key("Alt+D").click(Cancel);
    EditPeriodAttendanceCommand();
    EXPECT_THAT((std::array{periodOf(Adams, 3, 0), periodOf(Berg, 3, 0)}), ElementsAre(0xC000, 0xE000));
  }
}

TEST_F(PeriodWindows, AMarkGoesToWhomWasChosenLast) {
  mark(3, {{3, Berg, {0, 0xC0}}});
  openDay3().type(find, "101").row(allDay, AbsE).row(active, 1).row(allDay, AbsU);
  ui.row(students, 0).stream("3 Return", UiScript::OneByOne).click(done).click(Cancel);
  EditPeriodAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Adams, 3, 0), periodOf(Berg, 3, 0)}), ElementsAre(0xA000, 0xC000));

  ui.click(2402)
      .type(1102, "4")
      .click(OK)
      .doubleClick(students, 1)
      .row(allDay, AbsU)
      .stream("101 Return", UiScript::OneByOne);
  ui.row(allDay, TdyE).cell(reasons, {.row = 0, .col = 1}).click(allDayReason).stream("102 Return", UiScript::OneByOne);
  ui.row(allDay, AbsE).click(done).click(Cancel);
  EditPeriodAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Adams, 4, 0), periodOf(Berg, 4, 0)}), ElementsAre(0xA001, 0xE000));
}

TEST_F(PeriodWindows, TheFirstMarkOfADayIsThatOfWhomWasClicked) {
  for (const char* typed : {"", "1 Return", "Return 1 Return"}) {
    openDay3().row(students, 1).row(students, 0);
    *typed ? ui.stream(typed, UiScript::OneByOne) : ui.row(allDay, AbsE);
    ui.click(done).click(Cancel);
    EditPeriodAttendanceCommand();
    EXPECT_THAT((std::array{periodOf(Adams, 3, 0), periodOf(Berg, 3, 0)}), ElementsAre(0xE000, -1)) << typed;
    otherDesk("DELETE FROM " + SqlName(names::PeriodAttendance));
  }
}

TEST_F(PeriodWindows, AQuestionOnTheWayLeadsOnToTheMarks) {
  for (const char* goesOn : {"Return", "Tab"}) {
    store(Berg, {{5, 0x06}});  // the office has entered it
    ui.click(2401).type(find, "berg").click(OK).stream(Fmt("5 Return 2 Return 6 %s", goesOn), UiScript::OneByOne);
    ui.answer("The office has entered", "Yes").stream("2 Return", UiScript::OneByOne).click(done).click(Cancel);
    EditPeriodAttendanceCommand();
    EXPECT_THAT((std::array{periodOf(Berg, 5, 0), periodOf(Berg, 6, 0), periodOf(Berg, 2, 0)}),
                ElementsAre(0xC000, 0xC000, -1));
    otherDesk("DELETE FROM " + SqlName(names::PeriodAttendance));
  }
}

TEST_F(PeriodWindows, AskWhoOfAFamilyIsMeant) {
  StudentSummaryRecord sister = student("Berg", 9);
  sister.FirstName = "Zoe";
  enroll(sister);
  for (const UiScript::Speed speed : {UiScript::AllAtOnce, UiScript::OneByOne}) {
    openDay3().stream("berg Return 1 Return", speed).answer("Several match \"berg\"");
    ui.stream("berg, Space z Return 2 Return", speed).click(done).click(Cancel);
    EditPeriodAttendanceCommand();
    EXPECT_THAT((std::array{periodOf(Berg, 3, 0), periodOf(Cruz + 1, 3, 0)}), ElementsAre(-1, 0xC000));
  }
}

// The windows for a day, and the questions for that day, close by themselves when left open overnight.
TEST_F(PeriodWindows, CloseAtMidnightAndSaveWhatWasTyped) {
  struct {
    void (*command)();
    const char* keys;
    const char* notSaved = nullptr;  // the first save fails; the window stays open and retries
    int questions = 0;               // that come back, and close as well
  } const cases[] = {{EnterDailyAttendanceWin, ""},
                     {EnterDailyAttendanceWin, "3 Return 101 Return 1"},
                     {EditPeriodAttendanceCommand, "Alt+D"},
                     {EditPeriodAttendanceCommand, "Alt+D 4 Return 101 Return 1", nullptr, 1},
                     {EditPeriodAttendanceCommand, "Alt+D 4 Return 102 Return 2 Return", "could not be saved", 1}};
  for (const auto& c : cases) {
    FixedClock clock({2017, 9, 7, 23, 59});
    ui.stream(c.keys, UiScript::OneByOne).idle().check([&] {
      if (c.notSaved) failOnce("INSERT INTO " + SqlName(names::PeriodAttendance));
      clock.Wait(60'000);
    });
    ui.idle();
    if (c.notSaved) ui.answer("").answer(c.notSaved, "No").idle();
    for (int n = 0; n < c.questions; ++n) ui.idle();
    c.command();
  }
  EXPECT_THAT((std::array{codeOf(Adams, 3), periodOf(Adams, 4, 0), periodOf(Berg, 4, 0)}),
              ElementsAre(0x06, 0xE000, 0xC000));
}

TEST_F(PeriodWindows, ShareADayWithOtherDesks) {
  const std::string marks = SqlName(names::PeriodAttendance);
  mark(3, {{3, Berg, {0, 0xC0}}});
  openDay3().check([&] {
    otherDesk("START TRANSACTION");
    otherDesk("SELECT * FROM " + marks + " LOCK IN SHARE MODE");  // nobody holds the day while it is shown
  });
  ui.row(allDay, AbsE).click(done).answer("Your changes have not been saved").answer("could not be saved", "No");
  ui.check([&] {
    otherDesk("UPDATE " + marks + " SET Per02Reason=4");
    otherDesk("COMMIT");
  });
  ui.click(done).answer("changed this student", "No").click(Cancel);
  EditPeriodAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Berg, 3, 0), periodOf(Berg, 3, 1)}), ElementsAre(0xE000, 0xC004));
}

TEST_F(PeriodWindows, KeepNobodyFromAStudentAndSayWhoHasHim) {
  constexpr ItemId readOnly = 2511, period0 = 2613;
  const std::string marks = SqlName(names::PeriodAttendance);
  UserBuffer[0].InUseMark = 'U';
  UserBuffer[0].UserName = "ANNA";
  other.setLockWait(errors, 0);
  mark(3, {{3, Berg, {0, 0xC0}}});
  openDay3().check([&] { otherDesk("UPDATE " + marks + " SET Per02Reason=2"); });
  ui.row(period0, TdyE).answer("changed this student in the meantime").row(period0, AbsU);
  ui.check([&] { store(Berg, {{3, 0x06}}); });  // the office enters the day
  ui.check([&] { otherDeskHolds(Berg); }).check([&] { otherDesk("COMMIT"); }).click(done).click(Cancel);
  EditPeriodAttendanceCommand();
  EXPECT_EQ(codeOf(Berg, 3), 0x06);
  store(Berg, {});
  EXPECT_THAT((std::array{periodOf(Berg, 3, 0), periodOf(Berg, 3, 1)}), ElementsAre(0xC000, 0xC002));

  for (const char* user : {"", "ANNA"}) otherDeskTakes(names::PeriodAttendance, Berg, user);
  openDay3().row(period0, AbsE).answer("ANNA has it open.").check([&] {
    EXPECT_THAT(ui.rows(readOnly), ElementsAre("READ-ONLY | ANNA has this student open."));
    otherDesk("DO RELEASE_ALL_LOCKS()");
  });
  ui.row(period0, AbsE).check([&] { EXPECT_THAT(ui.rows(readOnly), ElementsAre()); }).click(done).click(Cancel);
  EditPeriodAttendanceCommand();
  EXPECT_THAT((std::array{periodOf(Berg, 3, 0), periodOf(Berg, 3, 1)}), ElementsAre(0xE000, 0xC002));
}
}  // namespace
