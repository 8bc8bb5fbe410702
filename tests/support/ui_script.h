#pragma once
// Plays the user in tests: real events on the real widgets, inside the program's own modal loops.
//
//   UiScript ui;
//   ui.pick(2701, 2).click(1061).answer("already in use").type(1101, "MUS").click(OK);
//   EXPECT_TRUE(SomeDialog(record));
//
// Whenever the program would wait for the user, the next step happens. The test fails when a step can't be done (no
// such item, hidden, disabled, another alert), when the program waits and no step is left, and when steps are left
// over. Its message names the last step and the window. Without a script every question, message and system dialog
// fails.
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/basics.h"

class UiScript {
 public:
  UiScript();
  ~UiScript();

  // Items of the front window. `held`: the keys held down, as in "Alt" or "Ctrl+Shift".
  UiScript& click(ItemId, std::string_view held = {});
  UiScript& clickAt(ItemId, Point, std::string_view held = {});  // a user item, in its own coordinates
  UiScript& doubleClickAt(ItemId, Point);
  UiScript& drag(ItemId, Point from, Point to);         // a user item or a scroll bar
  UiScript& wheel(ItemId, int notches);                 // negative: toward the user
  UiScript& type(ItemId, std::string_view text);        // replaces the field's text
  UiScript& type(std::string_view text);                // where the focus is
  UiScript& key(std::string_view name, int times = 1);  // "Return", "Ctrl+D", "PgDown", "Esc", "Tab"
  // Types keys and texts, as in "12,50 Tab 77 Return Alt+S", into whatever appears: all before the program sees any,
  // one by one, or with a pause before each. In "Alt+S Alt+Return" Alt stays down throughout. "Alt" holds it down for
  // all that follows.
  enum Speed { AllAtOnce, OneByOne, WithPauses };
  static constexpr Speed speeds[] = {AllAtOnce, OneByOne, WithPauses};
  UiScript& stream(std::string_view, Speed);
  UiScript& pick(ItemId, int entry);  // of a popup or combo box, from 1
  UiScript& pick(ItemId, std::string_view entry);
  UiScript& choose(int entry);  // of the list that is open, from 1
  UiScript& choose(std::string_view entry);
  UiScript& clickBeside(ItemId);                                    // this item, while that list is open
  UiScript& tab(ItemId, int pane);                                  // of a tab control, from 1
  UiScript& row(ItemId list, int row, std::string_view held = {});  // a click on a list's row, from 0
  UiScript& cell(ItemId list, ListCell, std::string_view held = {});
  UiScript& doubleClick(ItemId list, int row = 0);
  UiScript& heading(ItemId list, int column);  // a click, which sorts by it; from 0
  UiScript& dragRow(ItemId list, int row, ItemId to, int toRow = 0);
  UiScript& menu(std::string_view path, std::string_view held = {});  // of the main window: "File|Exit"
  UiScript& close();                                                  // the close box

  UiScript& answer(std::string_view text, std::string_view button = "OK");  // an alert whose text contains `text`
  // Call before the step that opens the system's dialog: "print", "file", "folder", "font". "": Cancel.
  UiScript& system(std::string_view kind, std::string_view answer);
  UiScript& idle();                           // enough time passes for the idle procedure to run
  UiScript& whilePolling(ItemId, int polls);  // a click while a long job runs, after this many polls
  UiScript& whilePolling(std::string_view key, int polls);
  UiScript& atOnce(int steps);  // the next steps happen before the program reacts: a fast user, a slow program
  UiScript& check(std::function<void()>);    // the test's own code, between two steps
  UiScript& picture(std::string_view file);  // the front window, or the open list, as a PNG to look at

  std::string text(ItemId) const;               // what the user reads there
  std::vector<std::string> rows(ItemId) const;  // a list's rows, a drawn item's lines
  bool enabled(ItemId) const;
  bool visible(ItemId) const;
  std::string title() const;  // of the front window
  int beeps() const;
  std::vector<std::string> opened;                                           // addresses, in the browser
  std::optional<std::map<std::string, std::string>> keyring{std::in_place};  // reset it to have none
  std::vector<std::vector<std::string>> printed;                             // the text rows of every printed page

 private:
  struct Play;
  std::unique_ptr<Play> play_;
};

void UiScript_Begin();  // for main: from now on only scripts answer, and warnings from Qt fail the test
