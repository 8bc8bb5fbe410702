#include "office/enrollment/enrollment_dialogs.h"

#include <gmock/gmock.h>

#include "office/student_data/edited_student_fixture.h"
#include "sql/tables/Sql_Attendance.h"
#include "support/ui_script.h"

namespace {
constexpr ItemId find = 1102, dayNumber = 1101, dayText = 2501, county = 1104, fte = 1105, facility = 1106,
                 accountable = 1111;

struct EnrollmentDialogs : EditedStudentFixture {
  void SetUp() override {
    EditedStudentFixture::SetUp();
    DayNames days;
    days[0] = days[29] = day;
    ASSERT_EQ(SqlWriteAll_DayNames(e, days), 0);
  }
  UiScript ui;
};

TEST_F(EnrollmentDialogs, AsksForAStudentAndADayWithADate) {
  StateSelector = Minnesota;
  EnrollmentRequest request{.code = 14};
  ui.type(dayNumber, "30").check([&] { EXPECT_FALSE(ui.enabled(OK)); }).key("Return").answer("Choose a student.");
  ui.type(find, "smi")
      .type(dayNumber, "1")
      .check([&] { EXPECT_EQ(ui.text(dayText), "Wed 09/06/17"); })
      .type(dayNumber, "0")
      .click(OK)
      .answer("from 1 to 255");
  ui.type(dayNumber, "7i").key("Tab").answer("\"7i\" can't be used here.");
  ui.type(dayNumber, "31").click(OK).answer("The Day Name was not defined");
  ui.type(find, "smy").type(dayNumber, "30").check([&] { EXPECT_EQ(ui.text(dayText), "Wed 09/06/17"); });
  ui.click(OK);
  ASSERT_TRUE(AddStudentDialog(request));
  EXPECT_EQ(request.recordNumber, 3);
  EXPECT_EQ(request.day, 30);
  EXPECT_EQ(request.code, 14);
  ui.type(dayNumber, "30").click(Cancel);
  EXPECT_FALSE(AddStudentDialog(request));
}

TEST_F(EnrollmentDialogs, GoOnFromWhoeverIsNamedToTheDayAndItsCode) {
  StateSelector = Minnesota;
  struct {
    const char* keys;
    int recordNumber;
    const char *refused = "", *then = "";
  } const cases[] = {{"101 Tab Shift+Tab 102 Tab 30 Return 13 Return Return", 2},
                     {"101 Return 30 Return 13 Return Return", 1},
                     {"smy Tab 30 Return 13 Return Return", 3},
                     {"smy Return 30 Return 13 Return Return", 3},
                     {"sm Down Tab 30 Return 13 Return Return", 3},
                     {"sm Return 30 Return", 3, "Several match \"sm\"", "Down Return 30 Return 13 Return Return"},
                     {"sm Return 30 Return", 1, "Several match \"sm\"", "Return 30 Return 13 Return Return"},
                     {"sm Alt+D 30 Return", 1, "Several match \"sm\"", "Alt+D 30 Return 13 Return Return"},
                     {"sm Tab 30 Return", 1, "Several match \"sm\"", "Tab 30 Return 13 Return Return"}};
  for (const auto& c : cases) {
    EnrollmentRequest request{.code = 14};
    ui.stream(c.keys, UiScript::OneByOne);
    if (*c.refused) ui.answer(c.refused).stream(c.then, UiScript::OneByOne);
    ASSERT_TRUE(AddStudentDialog(request)) << c.keys;
    EXPECT_EQ(request.recordNumber, c.recordNumber) << c.keys;
    EXPECT_EQ(request.code, 13) << c.keys;
  }
}

TEST_F(EnrollmentDialogs, AsksInIowaForAllOfTheHistory) {
  StateSelector = Iowa;
  StudentSummaryRecord smith = MemoryList[1];
  smith.County = 36;
  MemList_Put(1, smith);
  EnrollmentRequest request;
  ui.type(dayNumber, "1")
      .type(county, "77")
      .type(find, "smi")
      .key("Tab")
      .check([&] { EXPECT_EQ(ui.text(county), "36"); })
      .type(county, "12");
  ui.type(fte, "0.99").type(facility, "12345").click(OK).answer("Please enter a valid residential facility code.");
  ui.type(facility, "123456").type(accountable, "1234").click(OK);
  ASSERT_TRUE(AddStudentDialog(request));
  EXPECT_EQ(request.day, 1);
  EXPECT_EQ(request.history.FTE, 99);
  EXPECT_EQ(request.history.ResidentCounty, 12);
  EXPECT_EQ(request.history.ServiceProviderOrFacility, "123456");
  ui.type(facility, "1").click(Cancel);
  EXPECT_FALSE(AddStudentDialog(request));
}

TEST_F(EnrollmentDialogs, SaysThatTheStudentWasDeletedMeanwhile) {
  StateSelector = Minnesota;
  ui.type(find, "smy").type(dayNumber, "30").check([&] {
    SqlDefaultConnection.run(e, "DELETE FROM " + SqlName(names::Students) + " WHERE QELRecordNumber=3");
  });
  ui.click(OK).answer("Another user has deleted this student.");
  ReEnterStudentCommand();
}

TEST_F(EnrollmentDialogs, DropsAndReEntersOutsideIowa) {
  StateSelector = Minnesota;
  constexpr ItemId dropFind = 1101, dropDay = 1102;
  ui.type(dropFind, "smy")
      .type(dropDay, "0")
      .check([&] { EXPECT_FALSE(ui.visible(2702)); })
      .click(OK)
      .answer("from 1 to 255");
  ui.type(dropDay, "7o").key("Return").answer("\"7o\" can't be used here.");
  ui.type(dropDay, "2").click(OK).answer("before Dropping a Student.").type(dropDay, "1").click(OK);
  DropStudentCommand();
  EXPECT_FALSE(MemoryList[3].IsMember);

  ui.type(find, "smy").type(dayNumber, "1").click(OK).answer("from 2 to 255");
  ui.type(dayNumber, "30").check([&] { EXPECT_EQ(ui.text(dayText), "Wednesday 09/06/17"); }).click(OK);
  ReEnterStudentCommand();
  AttendanceRec attendance;
  ReadAttendanceRecord(3, false, attendance);
  EXPECT_TRUE(MemoryList[3].IsMember);
  EXPECT_EQ(attendance.AttCodes[1], 224);
  EXPECT_THAT(FindEnrollmentSpans(attendance, {}), testing::ElementsAre(DayRange{0, 0}, DayRange{29, 254}));

  struct Case {
    void (*command)();
    ItemId find, day;
    const char *typed, *question;
  };
  attendance.AttendanceValue[0] = 0x06;
  ASSERT_TRUE(WriteAttendanceRecord(3, attendance));
  for (const Case& c :
       {Case{DropStudentCommand, dropFind, dropDay, "1", "entered on day # 30.  A drop on day # 1 cancels"},
        {AddStudentCommand, find, dayNumber, "30", "was here until day # 1.  The days before day # 30"},
        {AddStudentCommand, find, dayNumber, "30", "absences or tardies on 1 day before day # 30."}}) {
    ui.type(c.find, "smy").type(c.day, c.typed).click(OK).answer(c.question, "No");
    c.command();
  }
  ui.type(dropFind, "smy").type(dropDay, "30").click(OK);
  DropStudentCommand();
  ui.type(find, "smy").type(dayNumber, "30").click(OK).answer("dropped on day # 30.  A re-entry on day # 30", "Yes");
  ReEnterStudentCommand();
  AttendanceRec again;
  ReadAttendanceRecord(3, false, again);
  EXPECT_EQ(again, attendance);
}

TEST_F(EnrollmentDialogs, ADropInIowaHasACodeAndADestination) {
  constexpr ItemId dropDay = 1102, code = 2701, destination = 2702, location = 1103;
  StateSelector = Iowa;
  EnrollmentRequest request{.code = 1};
  ui.type(1101, "smi").type(dropDay, "0").check([&] {
    EXPECT_TRUE(ui.text(dayText) == "Prior to School Year" && !ui.enabled(location));
  });
  ui.pick(code, 1).click(OK).answer("Please specify a drop code").pick(code, 2).pick(destination, 2);
  ui.type(location, "123").click(OK).answer("valid destination location code").type(location, "12345678").click(OK);
  ASSERT_TRUE(DropStudentDialog(request));
  EXPECT_EQ(request.day, 0);
  EXPECT_EQ(request.code, 1);
  EXPECT_EQ(request.history.DestinationLocation, "12345678");
}
}  // namespace
