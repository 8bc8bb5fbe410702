#include "platform/alerts.h"

#include <gtest/gtest.h>

#include "support/ui_script.h"

TEST(Alerts, AnswerWithTheNumbersOfTheCatalogue) {
  struct Case {
    int id;
    const char *text, *button;
    ItemId answer;
  };
  for (const Case& c : {Case{9, "Save changes?", "Yes", 1},
                        {9, "Save changes?", "Cancel", 2},
                        {9, "Save changes?", "No", 3},
                        {11, "Save changes?", "No", 3},
                        {6, "Discard changes made to X?", "No", 2},
                        {470, "This action is irreversible.\n\nDelete X?", "Yes", 2},
                        {470, "Delete X?", "No", 1},
                        {548, "X", "Cancel", 2},
                        {12, "X\nY\n\n", "OK", 1},
                        {182, "password.  \n\nDo you", "Yes", 1}}) {
    UiScript ui;
    ui.answer(c.text, c.button);
    Alert_SetParams({"X", "Y"});
    EXPECT_EQ(Alert_Question(c.id), c.answer) << c.id;
  }
}

TEST(Alerts, ShowNamesAsTheyAre) {
  UiScript ui;
  ui.answer("<b>^1 & ^0</b> grades for ", "No");
  Alert_SetParams({"<b>^1 & ^0</b>", "Ann"});
  Alert_Warning(536);
}

TEST(Alerts, TakeEscapeOnlyForCancelOrTheOneButton) {
  UiScript ui;
  ui.key("Esc").key("Esc").close().key("Esc").key("Return");
  EXPECT_EQ(Alert_Question(9), 2);
  WarningBox("Done.");
  EXPECT_EQ(Alert_Question(470), 1);  // No is the default button
}

TEST(Alerts, ReturnGivesTheAnswerThatHasTheFocus) {
  UiScript ui;
  ui.key("Tab").key("Return");
  EXPECT_NE(Alert_Question(9), OK);
}

TEST(Alerts, ReportANumberThatIsNone) {
  UiScript ui;
  ui.answer("An internal error occurred: QELAlert()");
  EXPECT_EQ(Alert_Question(7), -1);
}
