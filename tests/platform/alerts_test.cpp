#include "platform/alerts.h"

#include <gtest/gtest.h>
#include <qpa/qwindowsysteminterface.h>

#include "platform/dialogs.h"
#include "platform/qt/input.h"
#include "support/ui_script.h"

TEST(Alerts, AnswerWithTheNameOfTheButton) {
  struct Case {
    Alert alert;
    const char *text, *button;
    Answer answer;
  };
  for (const Case& c : {Case{Alert::DiscardChanges, "Discard changes made to X?", "No", Answer::No},
                        {Alert::Delete, "This action is irreversible.\n\nDelete X?", "Yes", Answer::Yes},
                        {Alert::Delete, "Delete X?", "No", Answer::No},
                        {Alert::OkCancel, "X", "OK", Answer::Yes},
                        {Alert::OkCancel, "X", "Cancel", Answer::Cancel},
                        {Alert::ThreeLines, "X\nY\n\n", "OK", Answer::Yes},
                        {Alert::ChangeReferenceNumbers, "password.  \n\nDo you", "Yes", Answer::Yes}}) {
    UiScript ui;
    ui.answer(c.text, c.button);
    EXPECT_EQ(Alert_Question(c.alert, {"X", "Y"}), c.answer) << c.text;
  }
}

TEST(Alerts, LeaveOnlyWhatIsSavedOrNotWanted) {
  struct Case {
    const char* button;  // null: nothing was changed
    bool saveWorks;
    Leaving leaving;
    int saves;
  };
  for (const Case& c : {Case{nullptr, true, Leaving::Unsaved, 0},
                        {"Yes", true, Leaving::Saved, 1},
                        {"Yes", false, Leaving::Stay, 1},
                        {"No", true, Leaving::Unsaved, 0},
                        {"Cancel", true, Leaving::Stay, 0}}) {
    UiScript ui;
    if (c.button) ui.answer("Save changes?\n\nLee, Bo", c.button);
    int saves = 0;
    const auto save = [&] {
      ++saves;
      return c.saveWorks;
    };
    EXPECT_EQ(AskSaveChanges(c.button != nullptr, save, {.whose = "Lee, Bo"}), c.leaving);
    EXPECT_EQ(saves, c.saves);
  }
}

TEST(Alerts, ShowNamesAsTheyAre) {
  UiScript ui;
  ui.answer("<b>^1 & ^0</b> grades for ", "No");
  Alert_Warning(Alert::ScheduleDespiteGrades, {"<b>^1 & ^0</b>", "Ann"});
}

TEST(Alerts, TakeEscapeForTheAnswerThatDoesNoHarm) {
  UiScript ui;
  ui.key("Esc", 7).close();
  EXPECT_EQ(Alert_Question(Alert::SaveChanges), Answer::Cancel);
  WarningBox("Done.");
  EXPECT_EQ(Alert_Question(Alert::Delete), Answer::No);
  EXPECT_EQ(Alert_Question(Alert::DiscardChanges), Answer::No);
  EXPECT_EQ(Alert_Question(Alert::EditTheData), Answer::Yes);  // otherwise the wrong data would be stored
  const auto save = [] { return false; };
  for (const bool canCancel : {true, false})
    EXPECT_EQ(AskSaveChanges(true, save, {.canCancel = canCancel}), Leaving::Stay);
  EXPECT_EQ(Alert_Question(Alert::YesNo, {"Print?"}), Answer::No);
}

TEST(Alerts, AreAnsweredWithoutALookByWhoKnowsThem) {
  const struct {
    Alert alert;
    const char *atOnce, *afterALook;
    Answer answer;
  } cases[] = {{Alert::SaveChanges, "Return", "", Answer::Yes},
               {Alert::SaveChanges, "Alt+Y", "", Answer::Yes},
               {Alert::SaveChanges, "Alt+N", "Alt+N", Answer::No},  // in many windows it means New
               {Alert::SaveChanges, "7 Return", "Alt+N", Answer::No},
               {Alert::YesNo, "7", "Tab Tab Return Return", Answer::No},  // typing that was meant for fields
               {Alert::SaveChanges, "Tab Alt+Y", "Alt+N", Answer::No},
               {Alert::ReplaceOfficeCode, "Return", "", Answer::No},
               {Alert::Done, "Return", "", Answer::Yes},
               {Alert::Notice, "Return", "Return", Answer::Yes},
               {Alert::Delete, "Alt+Y", "", Answer::Yes},
               {Alert::Delete, "Return Alt+Y", "Return", Answer::No}};
  for (const auto& [alert, atOnce, afterALook, answer] : cases) {
    SCOPED_TRACE(atOnce);
    UiScript ui;
    ui.stream(atOnce, UiScript::OneByOne);
    ui.stream(afterALook, UiScript::WithPauses);
    EXPECT_EQ(Alert_Question(alert), answer);
  }
}

TEST(Alerts, TakeAnAnswerThatStillArrivesAtTheWindowBehind) {  // the window manager moves the focus later
  const DlgScope behind(90001);
  Win_Show(behind);
  QWindow* hasKeyboard = QApplication::activeModalWidget()->windowHandle();
  UiScript ui;
  ui.check([&] {
    QApplication::setActiveWindow(behind);
    QWindowSystemInterface::handleKeyEvent(hasKeyboard, QEvent::KeyPress, Qt::Key_Y, Qt::AltModifier, "y");
    QWindowSystemInterface::flushWindowSystemEvents();
  });
  EXPECT_EQ(Alert_Question(Alert::Delete), Answer::Yes);
}

TEST(Alerts, AreNotAnsweredByAKeyThatIsHeldSinceBefore) {
  UiScript ui;
  ui.check([] {
    constexpr ulong later = 1'000'000;  // than any key that was typed
    QWindowSystemInterface::handleKeyEvent(Input_Window(), later, QEvent::KeyPress, Qt::Key_N, Qt::AltModifier, "n",
                                           true);
    QWindowSystemInterface::flushWindowSystemEvents();
  });
  ui.key("Return");
  EXPECT_EQ(Alert_Question(Alert::SaveChanges), Answer::Yes);
}

TEST(Alerts, ReturnGivesTheAnswerThatHasTheFocus) {
  UiScript ui;
  ui.key("Tab").key("Return").key("Return");
  EXPECT_EQ(Alert_Question(Alert::SaveChanges), Answer::No);
  EXPECT_EQ(Alert_Question(Alert::DiscardChanges), Answer::No);  // its default does no harm
}

TEST(Alerts, ReportANumberThatIsNone) {
  UiScript ui;
  ui.answer("An internal error occurred: QELAlert()");
  EXPECT_EQ(Alert_Question(Alert{7}), Answer::Cancel);
}

TEST(Alerts, ARefusalQuotesWhatWasTypedOnce) {
  EXPECT_EQ(Refusal_Text("7", "Enter a date, such as 9/15/17."),
            "\"7\" can't be used here.\n\nEnter a date, such as 9/15/17.");
  EXPECT_EQ(Refusal_Text("65 ", "\"65\" was not found."), "\"65\" was not found.");
}
