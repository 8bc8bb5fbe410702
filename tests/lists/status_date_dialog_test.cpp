#include "lists/windows/status_date_dialog.h"

#include <gtest/gtest.h>

#include "platform/basics.h"
#include "support/district.h"
#include "support/ui_script.h"

TEST(StatusDate, LiesInTheSchoolYear) {
  const TestDistrict open;
  struct {
    const char *typed, *date;
  } const cases[] = {
      {"05/01", "05/01/18"}, {"09/05/17", "09/05/17"}, {"01/05/17", "01/05/17"}, {"05/01/18", "05/01/18"}};
  for (const auto& [typed, date] : cases) {
    UiScript ui;
    ui.type(1101, typed).click(OK);
    std::string text;
    EXPECT_TRUE(EnrollmentHistoryStatusDateDialog(text));
    EXPECT_EQ(text, date);
  }
  UiScript ui;
  ui.type(1101, "09/05/16").click(OK).answer("This date is not valid for the current school year.");
  ui.type(1101, "9/").type(1101, "").click(OK).answer("Enter the date").click(Cancel);
  std::string text = "03/15/18";
  EXPECT_FALSE(EnrollmentHistoryStatusDateDialog(text));
  EXPECT_EQ(text, "03/15/18");

  text = "08/01/19";  // today, while an earlier year is open
  ui.check([&] { EXPECT_EQ(ui.text(1101), "08/01/19"); }).click(OK);
  EXPECT_TRUE(EnrollmentHistoryStatusDateDialog(text));
  EXPECT_EQ(text, "08/01/19");
}
