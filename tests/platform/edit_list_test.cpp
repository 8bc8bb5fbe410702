#include "platform/edit_list.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QMouseEvent>
#include <QWidget>

#include "platform/dialogs.h"
#include "platform/popups.h"
#include "platform/text.h"
#include "support/ui_script.h"

namespace {
constexpr int twoLists = 90011, terms = 20200;
constexpr ItemId list = 2601;

struct Section {
  std::string id;
  int capacity = 0, term = 1;
  bool active = true;
  std::string room = {};
};

std::vector<EditColumn<Section>> Columns() {
  return {Cell_Shown<Section>({"ID", 5, Align::Left, [](auto& s) { return s.id; }}),
          Cell_Check<Section>({"Active", 5, Align::Center, [](auto& s) { return s.active ? "1" : "0"; }},
                              [](auto& s, auto& typed) { return s.active = typed == "1", ""; }),
          Cell_Text<Section>({"Cap.", 6, Align::Right, [](auto& s) { return Fmt("%d", s.capacity); }}, 3,
                             [](auto& s, auto& typed) {
                               if (Num_FromText(typed) > 255) return "Please enter a capacity limit between 0 and 255.";
                               s.capacity = Num_FromText(typed);
                               return "";
                             })
              .when([](auto& s) { return s.active; }),
          Cell_Menu<Section>({"Term", 8, Align::Left, [](auto& s) { return Popup_Menu(terms).items[s.term - 1]; }},
                             terms, [](auto& s, auto& typed) { return s.term = Num_FromText(typed), ""; }),
          Cell_Text<Section>({"Room", 10, Align::Left, [](auto& s) { return s.room; }}, 8, [](auto& s, auto& typed) {
            if (typed == "?") return "-";
            s.room = typed;
            return "";
          })};
}

using Rows = std::vector<std::string>;

// Runs the user's steps on three sections, then presses OK. Returns the rows.
Rows Edited(UiScript& ui, int clicksOfEdit = 0) {
  Popup_Menu(terms).items = {"-", "Sem1", "Sem2"};
  ui.click(OK);
  const DlgScope dlg(twoLists);
  EditList<Section> sections(list, Columns());
  sections.Show({{"A"}, {.id = "B", .active = false}, {"C"}});
  Win_Show(dlg);
  const Rows before = ui.rows(list);
  for (ItemId hit = 0; hit != OK;) {
    hit = Dlg_Modal();
    if (!sections.Accept(hit)) hit = 0;
    clicksOfEdit -= hit == 1064;
  }
  EXPECT_EQ(clicksOfEdit, 0);
  EXPECT_EQ(sections.changed, ui.rows(list) != before);
  return ui.rows(list);
}
}  // namespace

TEST(EditList, CellsAreEditedWithTheMouse) {
  UiScript ui;
  ui.cell(list, {0, 2}).type("12").cell(list, {2, 4}).type("Gym").cell(list, {2, 1}).cell(list, {0, 3}).choose("Sem2");
  ui.cell(list, {1, 2}).type("9").click(1064).answer("\"9\"");  // only active sections have a capacity
  EXPECT_EQ(Edited(ui), (Rows{"A | 1 | 12 | Sem2 | ", "B | 0 | 0 | - | ", "C | 0 | 0 | - | Gym"}));
}

TEST(EditList, AClickIntoACellIsForAnotherValueUnlessOneIsBeingTyped) {
  UiScript ui;
  ui.cell(list, {0, 4}).type("A-").key("Return").key("Up").clickAt(CellEditorOf(list), {1, 5}).type("B");
  ui.cell(list, {2, 4}).type("17").clickAt(CellEditorOf(list), {60, 5}).stream("Backspace 2", UiScript::OneByOne);
  EXPECT_EQ(Edited(ui), (Rows{"A | 1 | 0 | - | B", "B | 0 | 0 | - | ", "C | 1 | 0 | - | 12"}));
}

TEST(EditList, AClickTellsOfWhatNoCellHasTaken) {
  for (const bool isWithin : {false, true}) {
    UiScript ui;
    ui.check([] { DlgItem_SelectText(list); }).key("C").atOnce(2).key("1");
    isWithin ? ui.cell(list, {0, 4}) : ui.click(1064);
    ui.answer("\"c1\" can't be used here.");
    EXPECT_EQ(Edited(ui)[0], "A | 1 | 0 | - | ");
  }
}

TEST(EditList, APopupStaysOpenWhenTheButtonComesUpOverItsCell) {
  UiScript ui;
  ui.cell(list, {0, 3}).check([] {
    QWidget* popup = QApplication::activePopupWidget();
    const QPointF cell(10, -5);
    QMouseEvent release(QEvent::MouseButtonRelease, cell, popup->mapToGlobal(cell), Qt::LeftButton, {}, {});
    QApplication::sendEvent(popup, &release);
  });
  ui.choose("Sem2");
  EXPECT_EQ(Edited(ui)[0], "A | 1 | 0 | Sem2 | ");
}

TEST(EditList, AClickThatClosesThePopupOfACellPressesTheButtonUnderIt) {
  UiScript ui;
  ui.cell(list, {0, 3}).type("sem2").clickBeside(1064);
  EXPECT_EQ(Edited(ui, 1)[0], "A | 1 | 0 | Sem2 | ");
}

TEST(EditList, KeysGoFromCellToCell) {
  struct {
    std::vector<const char*> keys;  // after a click on A's capacity
    Rows rows;
  } const cases[] = {
      {{"1", "Tab", "Tab", "G", "Tab", "Space"}, {"A | 1 | 1 | - | g", "B | 1 | 0 | - | ", "C | 1 | 0 | - | "}},
      {{"Tab", "Tab", "Tab", "Tab", "Tab", "H"}, {"A | 1 | 0 | - | ", "B | 0 | 0 | - | h", "C | 1 | 0 | - | "}},
      {{"1", "Return", "2"}, {"A | 1 | 1 | - | ", "B | 0 | 0 | - | ", "C | 1 | 2 | - | "}},
      {{"1", "Down", "2", "Up", "4"}, {"A | 1 | 4 | - | ", "B | 0 | 0 | - | ", "C | 1 | 2 | - | "}},
      {{"1", "Up", "2", "Backtab", "Space"}, {"A | 0 | 2 | - | ", "B | 0 | 0 | - | ", "C | 1 | 0 | - | "}},
      {{"1", "Esc", "Left", "Space"}, {"A | 0 | 0 | - | ", "B | 0 | 0 | - | ", "C | 1 | 0 | - | "}},
      {{"1", "Esc", "7", "8"}, {"A | 1 | 78 | - | ", "B | 0 | 0 | - | ", "C | 1 | 0 | - | "}},
      {{"1", "2", "3", "4", "Esc", "7"}, {"A | 1 | 7 | - | ", "B | 0 | 0 | - | ", "C | 1 | 0 | - | "}},  // too long
      {{"1", "Esc", "Space", "7"}, {"A | 1 | 7 | - | ", "B | 0 | 0 | - | ", "C | 1 | 0 | - | "}},
      {{"Tab", "S", "Tab", "G"}, {"A | 1 | 0 | Sem1 | g", "B | 0 | 0 | - | ", "C | 1 | 0 | - | "}},
      {{"Esc", "Down", "Tab", "S", "Down", "Return"}, {"A | 1 | 0 | - | ", "B | 0 | 0 | Sem2 | ", "C | 1 | 0 | - | "}},
      {{"Tab", "Tab", "G", "Down", "H", "Up", "Esc", "Delete"},
       {"A | 1 | 0 | - | ", "B | 0 | 0 | - | h", "C | 1 | 0 | - | "}},
      {{"Tab", "Esc", "Tab", "Space"},
       {"A | 1 | 0 | - | ", "B | 0 | 0 | - | ", "C | 1 | 0 | - | "}},  // leaves the list
  };
  for (const auto& [keys, rows] : cases) {
    SCOPED_TRACE(testing::PrintToString(keys));
    UiScript ui;
    ui.cell(list, {0, 2});
    for (const char* key : keys) ui.key(key);
    EXPECT_EQ(Edited(ui), rows);
  }
}

TEST(EditList, OneValueTooManyDoesNotReplaceTheLast) {
  UiScript ui;
  ui.cell(list, {0, 2}).stream("1 Return 2 Return 3 Return", UiScript::OneByOne).answer("\"3\"");
  ui.check([&] { EXPECT_EQ(ui.rows(list).back(), "C | 1 | 2 | - | "); });
  ui.cell(list, {2, 3}).stream("Sem1 Return Return Sem2 Return", UiScript::OneByOne).answer("\"Sem2\"");
  ui.cell(list, {2, 2}).stream("4 Return", UiScript::OneByOne);  // corrected
  EXPECT_EQ(Edited(ui), (Rows{"A | 1 | 1 | - | ", "B | 0 | 0 | - | ", "C | 1 | 4 | Sem1 | "}));
}

TEST(EditList, WhatIsTooLongIsRefusedAtAPageKey) {
  UiScript ui;
  ui.cell(list, {0, 2}).stream("1234 PgDown", UiScript::OneByOne).answer("No more than").type("56");
  EXPECT_EQ(Edited(ui)[0], "A | 1 | 56 | - | ");
}

TEST(EditList, ItsLastCellLeadsToOtherItems) {
  constexpr ItemId nextList = 2602;
  struct {
    ListCell cell;
    const char* key;
    ItemId leadsTo;
  } const cases[] = {{{2, 4}, "Tab", nextList},
                     {{2, 4}, "Return", OK},
                     {{2, 1}, "Return", OK},
                     {{0, 1}, "Backtab", OK},
                     {{2, 4}, "Down", CellEditorOf(list)}};
  for (const auto& [cell, key, leadsTo] : cases) {
    UiScript ui;
    ui.cell(list, cell).key(key).check([&] { EXPECT_EQ(DlgItem_WithFocus(), leadsTo) << key; });
    Edited(ui);
  }
}

TEST(EditList, AListThatWasClosedAgainHasChosenNothing) {
  UiScript ui;
  ui.cell(list, {2, 3}).key("Esc").key("Return").cell(list, {2, 3}).choose("Sem2");
  EXPECT_EQ(Edited(ui).back(), "C | 1 | 0 | Sem2 | ");
}

TEST(EditList, WhatIsTypedAtACheckBoxIsRefusedBeforeTheNextCell) {
  UiScript ui;
  ui.cell(list, {0, 4}).stream("Lab Tab 12 Tab 7", UiScript::OneByOne).answer("\"12\"");
  EXPECT_EQ(Edited(ui), (Rows{"A | 1 | 0 | - | Lab", "B | 0 | 0 | - | ", "C | 1 | 0 | - | "}));
}

TEST(EditList, BeginsInItsFirstCellThatCanBeEdited) {
  struct {
    std::vector<const char*> keys;
    const char* first;
    int beeps;
  } const cases[] = {{{"Space"}, "A | 0 | 0 | - | ", 0},
                     {{"Right", "1", "2"}, "A | 1 | 12 | - | ", 0},
                     {{"Left", "Right", "Right", "7"}, "A | 1 | 7 | - | ", 0}};
  for (const auto& [keys, first, beeps] : cases) {
    UiScript ui;
    ui.check([] { DlgItem_SelectText(list); });
    for (const char* key : keys) ui.key(key);
    EXPECT_EQ(Edited(ui), (Rows{first, "B | 0 | 0 | - | ", "C | 1 | 0 | - | "}));
    EXPECT_EQ(ui.beeps(), beeps);
  }
}

TEST(EditList, ARefusedValueKeepsItsCellOpen) {
  UiScript ui;
  ui.cell(list, {0, 2}).type("999").click(1064).answer("capacity limit").type("25");
  ui.cell(list, {2, 4}).stream("Cafeteria Tab 7", UiScript::OneByOne).answer("\"Cafeteria\"");
  ui.type("?").cell(list, {0, 1}).answer("\"?\"").type("Lab").click(1064);
  EXPECT_EQ(Edited(ui, 1), (Rows{"A | 1 | 25 | - | ", "B | 0 | 0 | - | ", "C | 1 | 0 | - | Lab"}));
}
