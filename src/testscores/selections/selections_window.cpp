#include "testscores/selections/selections_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"
#include "session/codes/test_codes.h"
#include "session/preferences.h"
#include "session/save_preferences.h"
#include "session/session.h"

namespace testscores {
namespace {
constexpr int form = 294, wholeFamilyForm = 348, sizeSlot = 33, mcaStrands = 50;
constexpr ItemId testList = 2601, familyList = 2602, saveButton = 1061, noneButton = 1062, allButton = 1063,
                 doneButton = OK, screenCheck = 1001, transcriptCheck = 1002;

struct Row {
  const TestCodeEntry* test;
  TestCodeSelection* slot;  // null: all are taken
};

EditColumn<Row> markColumn(const char* title, std::uint8_t TestCodeSelection::*mark) {
  return Cell_Check<Row>(
      {title, 12, Align::Center, [=](const Row& row) { return row.slot && row.slot->*mark ? "1" : "0"; }},
      [=](Row& row, const std::string& checked) {
        if (!row.slot)
          return "The number of test prefs needed exceeds the maximum number of test prefs that can be stored. You may "
                 "need to delete the prefs file.  Call QEL.";
        row.slot->*mark = checked == "1";
        return "";
      });
}

std::string nameOf(const Row& row) {
  std::string name = row.test->name;
  Str_AppendTo(name, " - ", row.test->remark);
  return name;
}

class SelectionsWindow {
 public:
  void run() {
    std::vector<int> families = ListedTestFamilies(false);
    if (StateSelector != Minnesota) std::erase(families, mcaStrands);
    families_.Show(std::move(families));
    List_SelectRow(families_, 0);
    listTests();
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    for (;;) {
      DlgItem_Enable(saveButton, tests_.changed);
      const ItemId hit = Dlg_Modal();
      if (!tests_.Accept(hit)) continue;
      if (hit == familyList) listTests();
      if (hit == allButton || hit == noneButton) markFamily(hit);
      if (hit == saveButton) save();
      if (hit == doneButton && AskSaveChanges(tests_.changed, [this] { return save(); }) != Leaving::Stay) return;
    }
  }

 private:
  TestCodeSelection* slotOf(std::string_view code) {  // a test takes the first free one for good
    auto slot = std::ranges::find_if(slots_, [=](const TestCodeSelection& s) { return s.Code.view() == code; });
    if (slot != slots_.end()) return &*slot;
    slot = std::ranges::find_if(slots_, [](const TestCodeSelection& s) { return s.Code.empty(); });
    if (slot == slots_.end()) return nullptr;
    *slot = {};
    slot->Code = code;
    return &*slot;
  }

  void listTests() {
    const int* family = families_.Selected();
    if (!family) return;
    std::vector<Row> rows;
    for (const TestCodeEntry* test : TestCodeListOrder())
      if (test->family == *family) rows.push_back({test, slotOf(test->code)});
    tests_.Show(std::move(rows));
    List_ScrollToTop(tests_);
  }

  void markFamily(ItemId button) {
    if (askAndMark(button == allButton)) tests_.changed = true;
    listTests();
  }

  bool askAndMark(bool marked) {
    const DlgScope question(wholeFamilyForm);
    if (!marked) Win_SetTitle(question, "Disable All Subtests");
    for (const ItemId check : {screenCheck, transcriptCheck}) DlgItem_SetCheck(check, true);
    Win_Show(question);
    for (ItemId hit = 0; hit != OK;) {
      hit = Dlg_Modal();
      if (hit == Cancel) return false;
    }
    for (const Row& row : tests_.rows) {
      if (row.slot && DlgItem_GetCheck(screenCheck)) row.slot->OnScreen = marked;
      if (row.slot && DlgItem_GetCheck(transcriptCheck)) row.slot->OnTranscript = marked;
    }
    return true;
  }

  bool save() {
    Preferences.TestCodeSelections = slots_;
    SavePreferences();
    tests_.changed = false;
    return true;
  }

  DlgScope dialog_{form};
  decltype(Preferences.TestCodeSelections) slots_ = Preferences.TestCodeSelections;
  RowList<int> families_{familyList,
                         {{"Test Category", 0, Align::Left, [](int family) { return TestFamilies[family].name; }}}};
  EditList<Row> tests_{testList,
                       {markColumn("On Screen", &TestCodeSelection::OnScreen),
                        markColumn("On Transcript", &TestCodeSelection::OnTranscript),
                        Cell_Shown<Row>({"Test Name", 0, Align::Left, nameOf})}};
};
}  // namespace
}  // namespace testscores

void TestScoreSelectionsDialog() { testscores::SelectionsWindow().run(); }
