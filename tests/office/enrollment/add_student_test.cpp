#include "office/enrollment/add_student_dialog.h"

#include <gmock/gmock.h>

#include "office/student_data/edited_student_fixture.h"
#include "sql/tables/Sql_Attendance.h"
#include "support/ui_script.h"

namespace {
constexpr ItemId find = 1102, dayNumber = 1101, dayText = 2501, county = 1104, fte = 1105, facility = 1106,
                 accountable = 1111;

struct AddStudentTest : EditedStudentFixture {
  void SetUp() override {
    EditedStudentFixture::SetUp();
    DayNames days;
    days[0] = days[29] = day;
    ASSERT_EQ(SqlWriteAll_DayNames(e, days), 0);
  }
  UiScript ui;
};

TEST_F(AddStudentTest, AsksForAStudentAndADayWithADate) {
  StateSelector = Minnesota;
  EnrollmentRequest request{.code = 14};
  ui.check([&] { EXPECT_FALSE(ui.enabled(OK)); });
  ui.type(dayNumber, "1").check([&] { EXPECT_TRUE(!ui.enabled(OK) && ui.text(dayText) == "Wed 09/06/17"); });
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

TEST_F(AddStudentTest, AsksInIowaForAllOfTheHistory) {
  StateSelector = Iowa;
  EnrollmentRequest request;
  ui.type(dayNumber, "1").type(fte, "1.005").key("Tab", 2);
  ui.check([&] { EXPECT_EQ(ui.text(fte), "1.00"); });
  ui.type(county, "1a").check([&] { EXPECT_EQ(ui.text(county), "0"); });
  ui.type(county, "77").type(find, "smi").check([&] { EXPECT_EQ(ui.text(county), "0"); }).type(county, "123");
  ui.type(fte, "0.999").type(facility, "12345").click(OK).answer("Please enter a valid residential facility code.");
  ui.type(facility, "123456").type(accountable, "1234").click(OK);
  ASSERT_TRUE(AddStudentDialog(request));
  EXPECT_EQ(request.day, 1);
  EXPECT_EQ(request.history.FTE, 99);
  EXPECT_EQ(request.history.ResidentCounty, 12);
  EXPECT_EQ(request.history.ServiceProviderOrFacility, "123456");
  ui.type(facility, "1").click(Cancel);
  EXPECT_FALSE(AddStudentDialog(request));
}
}  // namespace
