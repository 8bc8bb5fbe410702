#include "platform/lists.h"

#include <gtest/gtest.h>

#include <QTest>

#include "platform/choice_list.h"
#include "platform/dialogs.h"
#include "platform/draw.h"
#include "platform/list_codes.h"
#include "platform/qt/ui.h"
#include "platform/text.h"
#include "support/ui_script.h"

namespace {
constexpr int twoLists = 90011;

struct Area {
  std::string id, name;
};
const std::vector<Area> areas = {
    {"AR", "Art"},     {"EN", "English"},       {"MA", "Mathematics"}, {"MU", "Music"}, {"PE", "Physical Education"},
    {"SC", "Science"}, {"SO", "Social Studies"}};

std::vector<ListColumn<Area>> Columns() {
  return {{"ID", 6, Align::Left, [](auto& a) { return a.id; }},
          {"Subject Area", 25, Align::Left, [](auto& a) { return a.name; }}};
}

std::vector<ItemId> HitsUntilOK() {
  std::vector<ItemId> hits;
  while (hits.empty() || hits.back() != OK) hits.push_back(Dlg_Modal());
  return hits;
}
}  // namespace

TEST(Lists, EveryPressOnARowIsAClickAndADoubleClickComesAfterIt) {
  UiScript ui;
  ui.row(2601, 1).row(2601, 1).doubleClick(2601, 2).row(2602, 0).click(OK);
  const DlgScope dlg(twoLists);
  RowList<Area> list(2601, Columns(), {.doubleClick = 1064});
  list.Show(areas);
  CellList plain(2602, nullptr, {.click = 97});
  List_AddRow(plain, "Anna");
  EXPECT_EQ(HitsUntilOK(), (std::vector<ItemId>{2601, 2601, 2601, 1064, 97, OK}));
  EXPECT_EQ(list.Selected()->id, "MA");
}

TEST(Lists, KeysMoveTheSelectionAndCountAsClicks) {
  struct {
    std::vector<const char*> keys;
    int row;
  } const cases[] = {{{"Down"}, 0},
                     {{"Down", "Down"}, 1},
                     {{"End", "Up", "Up"}, 4},
                     {{"PgDown", "PgDown", "PgUp", "Home", "Up"}, 0},
                     {{"M"}, 2},
                     {{"M", "U"}, 3},
                     {{"S", "Down", "M"}, 2},  // an arrow ends the name
                     {{"S", "O", "C"}, 6},
                     {{"P", "H"}, 4},  // no ID, but a name
                     {{"S", "O", "C", "I", "A", "L", "Space", "S"}, 6}};
  for (const auto& [keys, row] : cases) {
    UiScript ui;
    for (const char* key : keys) ui.key(key);
    ui.click(OK);
    const DlgScope dlg(twoLists);
    RowList<Area> list(2601, Columns());
    list.Show(areas);
    DlgItem_SelectText(2601);
    EXPECT_EQ(HitsUntilOK().size(), row < 0 ? 1 : keys.size() + 1) << keys.front();
    EXPECT_EQ(List_FirstSelected(list), row) << keys.front();
  }
}

TEST(Lists, AWordLastsUntilItsTypistGoesOn) {
  const struct {
    const char* typed;
    int row;
  } cases[] = {{"B", 2}, {"B -", 1}, {"B Down -", -1}, {"End C", 5}, {"C -", 4}, {"1 3 3", 6}};
  for (const auto& [typed, row] : cases)
    for (const auto speed : {UiScript::AllAtOnce, UiScript::OneByOne}) {
      UiScript ui;
      ui.stream(typed, speed);
      const bool isThere = row >= 0;
      isThere ? ui.click(OK) : ui.click(OK).answer("\"-\" was not found").click(OK);
      const DlgScope dlg(twoLists);
      RowList<Area> list(2601, Columns());
      list.Show({{"A"}, {"B-"}, {"B"}, {"D"}, {"C-"}, {"C"}, {"133"}, {"13"}});
      DlgItem_SelectText(2601);
      HitsUntilOK();
      if (isThere) EXPECT_EQ(List_FirstSelected(list), row) << typed;
    }
}

TEST(Lists, OneLetterAgainAndAgainGoesThroughItsRows) {
  UiScript ui;
  ui.key("B", 3).click(OK);
  const DlgScope dlg(twoLists);
  RowList<Area> list(2601, Columns());
  list.Show({{"A"}, {"Bea"}, {"Bert"}, {"Bill"}, {"C"}});
  DlgItem_SelectText(2601);
  HitsUntilOK();
  EXPECT_EQ(List_FirstSelected(list), 3);
}

TEST(Lists, ANameBeginsAnewAfterAChoice) {
  UiScript ui;
  ui.stream("Mu Return So Return Social Space S Return Pe Return Space Physical Return Mu Return", UiScript::OneByOne)
      .click(OK);
  const DlgScope dlg(twoLists);
  ChoiceList<Area> list(2601, Columns());
  list.Show(areas);
  DlgItem_SelectText(2601);
  std::string chosen;
  for (ItemId hit = 0; hit != OK;)
    if (const std::optional<Area> area = list.Chosen(hit = Dlg_Modal())) chosen += area->id + ' ';
  EXPECT_EQ(chosen, "MU SO SO PE PE PE MU ");
}

TEST(Lists, ReturnChoosesARowThatWasNamed) {
  UiScript ui;
  ui.stream("Return Mu Return Return", UiScript::OneByOne);
  const DlgScope dlg(twoLists);
  ChoiceList<Area> list(2601, Columns());
  list.Show(areas);
  DlgItem_SelectText(2601);
  std::string log;
  while (log != "OK MU OK " && log.size() < 10) {
    const ItemId hit = Dlg_Modal();
    if (const std::optional<Area> area = list.Chosen(hit)) log += area->id + ' ';
    if (hit == OK) log += "OK ";
  }
  EXPECT_EQ(log, "OK MU OK ");
}

TEST(Lists, BackspaceTakesBackTheLastLetter) {
  const struct {
    const char* typed;
    int row;
  } cases[] = {
      {"M U Backspace", 2}, {"M U Backspace Backspace", -1}, {"M X Backspace", 2}, {"Down Down M Backspace", 1}};
  for (const auto& [typed, row] : cases) {
    UiScript ui;
    ui.stream(typed, UiScript::OneByOne).click(OK);
    const DlgScope dlg(twoLists);
    RowList<Area> list(2601, Columns());
    list.Show(areas);
    DlgItem_SelectText(2601);
    HitsUntilOK();
    EXPECT_EQ(List_FirstSelected(list), row) << typed;
  }
}

TEST(Lists, WhoGoesOnAfterAWordThatNoRowBeginsWithIsTold) {
  for (const char* goesOn : {"Return", "Tab", "Alt+O", "a click"}) {
    SCOPED_TRACE(goesOn);
    UiScript ui;
    const DlgScope dlg(twoLists);
    RowList<Area> list(2601, Columns());
    list.Show(areas);
    DlgItem_SelectText(2601);
    Dlg_MapKey(Key::Return, OK, 2601);
    ui.key("M").atOnce(2).key("x");
    std::string_view(goesOn) == "a click" ? ui.click(OK) : ui.key(goesOn);
    ui.answer("\"mx\" was not found").check([&] { EXPECT_EQ(List_FirstSelected(list), -1); });
    ui.key("4").key("Down").key("Return");
    EXPECT_EQ(HitsUntilOK(), (std::vector<ItemId>{2601, -1, 2601, OK}));
  }
}

TEST(Lists, NobodyTakesTheFirstOfSeveralForTheOneWhoIsMeant) {
  const std::vector<Area> people = {{"Ali, Leah Emma"}, {"Ali, Leah Maya"}, {"Ali, Omar"}, {"Bea"}, {"Beatrice"}};
  const struct {
    const char *typed, *refused, *then, *chosen;
  } cases[] = {{"ali, Space leah Return", "\"ali, leah\"", "Return", "Ali, Leah Emma"},
               {"ali,leah Return", "\"ali,leah\"", "Return", "Ali, Leah Emma"},
               {"ali,o Return", "", "", "Ali, Omar"},
               {"ali Return", "\"ali\"", "Down Return", "Ali, Leah Maya"},
               {"al Return", "\"al\"", "Space", "Ali, Leah Emma"},
               {"ali, Space leah Space m Return", "", "", "Ali, Leah Maya"},
               {"al Down Return", "", "", "Ali, Leah Maya"},  // the user has looked
               {"a Return", "", "", "Ali, Leah Emma"},        // a single letter goes from row to row
               {"bea Return", "", "", "Bea"}};
  for (const auto& c : cases) {
    UiScript ui;
    ui.stream(c.typed, UiScript::OneByOne);
    if (*c.refused) ui.answer(c.refused).stream(c.then, UiScript::OneByOne);
    const DlgScope dlg(twoLists);
    ChoiceList<Area> list(2601, {{"", 0, Align::Left, [](auto& a) { return a.id; }}});
    list.Show(people);
    DlgItem_SelectText(2601);
    std::optional<Area> chosen;
    while (!chosen) chosen = list.Chosen(Dlg_Modal());
    EXPECT_EQ(chosen->id, c.chosen) << c.typed;
  }
}

TEST(Lists, AClickMeansTheRowThatItMetBeforeWhatWasTypedWasUsed) {
  constexpr ItemId settled = 99;
  const auto numbers = [](int first, const char* name) {
    std::vector<Area> rows;
    for (int n = first; n < 60; ++n) rows.push_back({std::to_string(n), name});
    return rows;
  };
  for (const auto& [isDouble, firstLater] : {std::pair{false, 9}, {true, 9}, {false, 30}}) {
    UiScript ui;
    const DlgScope dlg(twoLists);
    RowList<Area> list(2601, Columns()), codes(2602, Columns());
    list.Show(numbers(10, "before"));
    List_SelectRow(list, 43);
    codes.Show(areas);
    List_Settle(codes, settled);
    DlgItem_SelectText(2602);
    ui.type("AR");
    isDouble ? ui.doubleClick(2601, 40) : ui.row(2601, 40);
    ui.click(OK);
    int clickedAt = 0;
    for (ItemId hit = 0; hit != OK;) {
      if ((hit = Dlg_Modal()) != settled) continue;
      clickedAt = List_CellRect(list, {40, 0}).top;
      list.Show(numbers(firstLater, "later"));
      List_SelectRow(list, 0);
    }
    EXPECT_EQ(list.Selected()->id, "50");
    EXPECT_EQ(List_CellRect(list, {List_FirstSelected(list), 0}).top, clickedAt);  // the next click is aimed below it
  }
}

TEST(Lists, ATypedCodeIsUsedBeforeAClickOnASaveThatIsGreyWithoutIt) {
  constexpr ItemId settled = 99, save = 1064;
  UiScript ui;
  ui.type("AR").check([] {
    QWidget* button = Dlg_Front()->Item(save);
    QTest::mouseClick(Dlg_Front()->windowHandle(), Qt::LeftButton, {}, button->geometry().center());
  });
  ui.click(OK);
  const DlgScope dlg(twoLists);
  RowList<Area> codes(2602, Columns());
  codes.Show(areas);
  List_Settle(codes, settled);
  DlgItem_SetText(save, "Save");
  DlgItem_Enable(save, false);
  DlgItem_SelectText(2602);
  std::vector<ItemId> hits;
  while (hits.empty() || hits.back() != OK) {
    hits.push_back(Dlg_Modal());
    if (hits.back() == settled) DlgItem_Enable(save);
  }
  EXPECT_EQ(hits, (std::vector<ItemId>{2602, 2602, settled, save, OK}));
}

TEST(Lists, AFingerScrollsAndChoosesWhereItIsLiftedIfItCameDownThere) {
  QPointingDevice* const screen = QTest::createTouchDevice();
  UiScript ui;
  const DlgScope dlg(twoLists);
  std::vector<Area> many;
  for (int n = 10; n < 60; ++n) many.push_back({std::to_string(n)});
  RowList<Area> list(2601, Columns());
  list.Show(many);
  const auto row = [](int n) {
    const auto& view = dynamic_cast<QTreeView&>(*Dlg_Front()->Item(2601));
    return view.visualRect(view.model()->index(n, 0)).center();
  };
  const auto touch = [=](int from, int to) {
    QWidget* on = dynamic_cast<QTreeView&>(*Dlg_Front()->Item(2601)).viewport();
    const QPoint start = row(from), end = row(to);
    QTest::touchEvent(on, screen).press(0, start, on);
    QTest::touchEvent(on, screen).move(0, end, on);
    QTest::touchEvent(on, screen).release(0, end, on);
  };
  ui.check([=] { touch(5, 1); }).check([&] {
    EXPECT_EQ(List_FirstSelected(list), -1);
    EXPECT_EQ(row(4).y(), row(5).y() - (row(1).y() - row(0).y()));
    EXPECT_LT(row(3).y(), 0);
    touch(6, 6);
  });
  ui.click(OK);
  EXPECT_EQ(HitsUntilOK(), (std::vector<ItemId>{2601, OK}));
  EXPECT_EQ(list.Selected()->id, "16");
}

TEST(Lists, ANumberIsTypedInFull) {
  UiScript ui;
  const DlgScope dlg(twoLists);
  RowList<Area> list(2601, Columns());
  list.Show({{"30"}, {"300"}, {"9/15"}});
  DlgItem_SelectText(2601);
  Dlg_MapKey(Key::Return, OK, 2601);
  const struct {
    const char* typed;
    int row;
  } cases[] = {{"30", 0}, {"300", 1}, {"9", 2}};
  for (const auto& [typed, row] : cases) {
    ui.type("3").key("Return").answer("\"3\" was not found").type(typed).key("Return");
    HitsUntilOK();
    EXPECT_EQ(List_FirstSelected(list), row);
    List_SelectRow(list, -1);
  }
  QGuiApplication::clipboard()->setText("300\r\n");  // a spreadsheet cell
  ui.key("Ctrl+V").key("Return");
  HitsUntilOK();
  EXPECT_EQ(List_FirstSelected(list), 1);
}

TEST(Lists, ManyRowsAreSwitchedOnAndOff) {
  UiScript ui;
  ui.row(2601, 1).row(2601, 4).row(2601, 1).row(2601, 5).key("Up").key("Up").key("Space").click(OK);
  const DlgScope dlg(twoLists);
  RowList<Area> list(2601, Columns());
  List_AllowMany(list);
  list.Show(areas);
  List_SetSelect(list, 6, true);
  HitsUntilOK();
  EXPECT_EQ(List_SelectedRows(list), (std::vector{3, 4, 5, 6}));
  List_SetSelect(list, -1, true);
  EXPECT_EQ(List_FirstSelected(list), -1);
}

TEST(Lists, ShiftAndControlReachManyRowsAtOnce) {
  UiScript ui;
  ui.row(2601, 1).row(2601, 5, "Shift").row(2601, 3).row(2601, 4, "Shift").key("Down").key("Shift+Down").click(OK);
  ui.row(2601, 0).key("Ctrl+A").click(OK);
  const DlgScope dlg(twoLists);
  RowList<Area> list(2601, Columns());
  List_AllowMany(list);
  list.Show(areas);
  HitsUntilOK();
  EXPECT_EQ(List_SelectedRows(list), (std::vector{1, 2, 5, 6}));
  HitsUntilOK();
  EXPECT_EQ(List_SelectedRows(list).size(), areas.size());
}

TEST(Lists, AHeadingSortsWhatIsShown) {
  using Texts = std::array<std::string, 3>;
  const std::vector<Texts> rows = {
      {"Room 10", "03/15/18", "2.5"}, {"room 9", "12/01/17", "10"}, {"", "", ""}, {"Gym", "03/16/17", "-3"}};
  struct {
    int heading, times;
    std::vector<int> order;
  } const cases[] = {
      {0, 1, {3, 1, 0, 2}}, {0, 2, {0, 1, 3, 2}}, {0, 3, {0, 1, 2, 3}}, {1, 1, {3, 1, 0, 2}}, {2, 1, {3, 0, 1, 2}}};
  for (const auto& [heading, times, order] : cases) {
    UiScript ui;
    for (int n = 0; n < times; ++n) ui.heading(2601, heading);
    ui.click(OK).row(2601, 0).click(OK);
    const DlgScope dlg(twoLists);
    std::vector<ListColumn<Texts>> columns;
    for (int n = 0; n < 3; ++n) columns.push_back({"Title", 8, Align::Left, [n](auto& r) { return r[n]; }});
    RowList<Texts> list(2601, columns);
    list.Show(rows);
    List_SelectRow(list, 1);
    HitsUntilOK();
    EXPECT_EQ(List_FirstSelected(list), 1);
    for (const std::size_t count : {1u, 0u, 4u}) {
      List_SelectRow(list, List_CountRows(list) - 1);
      list.Show({rows.begin(), rows.begin() + count});
    }
    EXPECT_EQ(List_FirstSelected(list), -1);  // but the rows stay sorted
    for (const int row : order) {
      List_SelectNext(list);
      EXPECT_EQ(List_FirstSelected(list), row) << heading << times;
    }
    HitsUntilOK();
    EXPECT_EQ(List_FirstSelected(list), order[0]);
  }
}

TEST(Lists, AHeadingCantBeDraggedToAnotherPlace) {
  const DlgScope dlg(twoLists);
  const ListColumn<Area> column{"Title", 8, Align::Left, [](auto& a) { return a.id; }};
  const RowList<Area> list(2601, {column, column, column});  // Qt never moves the first one
  Win_Show(dlg);
  const QHeaderView& heads = *dynamic_cast<QTreeView&>(*Item(2601)).header();
  const int from = heads.sectionPosition(1) + heads.sectionSize(1) / 2, to = heads.length() - 5;
  for (const auto& [what, x] :
       {std::pair{QEvent::MouseButtonPress, from}, {QEvent::MouseMove, to}, {QEvent::MouseButtonRelease, to}}) {
    const QPointF at(x, 5);
    QMouseEvent e(what, at, heads.mapToGlobal(at), Qt::LeftButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(heads.viewport(), &e);
  }
  EXPECT_EQ(heads.visualIndex(1), 1);
}

TEST(Lists, GroupsOpenAndClose) {
  struct {
    std::vector<const char*> keys;
    int row;
  } const cases[] = {{{"Down", "Down"}, 4},
                     {{"Down", "Right", "Down"}, 1},
                     {{"Down", "Right", "End", "Up", "Left"}, 0},
                     {{"Down", "Right", "Left", "Down"}, 4},
                     {{"E", "N", "G"}, 5}};
  for (const auto& [keys, row] : cases) {
    UiScript ui;
    for (const char* key : keys) ui.key(key);
    ui.click(OK);
    const DlgScope dlg(twoLists);
    CellList list(2601, nullptr);
    for (const char* text : {"Grades", "Credits", "GPA", "Rank", "Languages", "English"}) List_AddRow(list, text);
    List_SetGroups(list, [](int n) { return n == 0 || n == 4; });
    DlgItem_SelectText(2601);
    HitsUntilOK();
    EXPECT_EQ(List_FirstSelected(list), row) << keys.back();
  }
}

TEST(Lists, InAGroupANameThatSeveralHaveIsAskedAbout) {
  UiScript ui;
  ui.stream("Down Right birth Return", UiScript::OneByOne).answer("Several match \"birth\"");
  ui.stream("birthd", UiScript::OneByOne).click(OK);
  const DlgScope dlg(twoLists);
  CellList list(2601, nullptr);
  for (const char* text : {"Student", "Birthplace", "Birthday", "Contact", "Birthday"}) List_AddRow(list, text);
  List_SetGroups(list, [](int n) { return n == 0 || n == 3; });
  DlgItem_SelectText(2601);
  HitsUntilOK();
  EXPECT_EQ(List_FirstSelected(list), 2);  // the heading tells it from the other one
}

TEST(Lists, RowsWithoutTextAreSkipped) {
  UiScript ui;
  ui.row(2601, 0).key("Down").click(OK).row(2601, 1).click(OK);
  const DlgScope dlg(twoLists);
  CellList list(2601, nullptr);
  for (const char* text : {"Ill", "", "", "Tardy", ""}) List_AddRow(list, text);
  List_SkipEmpty(list);
  HitsUntilOK();
  EXPECT_EQ(List_FirstSelected(list), 3);
  HitsUntilOK();
  EXPECT_EQ(List_FirstSelected(list), -1);
}

TEST(Lists, DrawnRowsAreAsDarkWhereNobodyCanSelectThem) {
  const DlgScope dlg(twoLists);
  CellList list(2601, [](const CellDraw&) { Rect_Fill({0, 0, 5, 5}, PenBlack); });
  for (const char* text : {"", "Ill"}) List_AddRow(list, text);
  List_SkipEmpty(list);
  Win_Show(dlg);
  const QImage shown = ItemAs<QTreeView>(2601)->viewport()->grab().toImage();
  EXPECT_EQ(shown.pixel(2, 2), shown.pixel(2, List_CellRect(list, {1, 0}).top + 2));
}

TEST(Lists, SingleCells) {
  UiScript ui;
  ui.cell(2601, {2, 1}).key("Right").key("Right").key("Up").click(OK);
  const DlgScope dlg(twoLists);
  CellList list(
      2601, [](const CellDraw& c) { Text_Draw(2, 0, Fmt("%d.%d", c.cell.row, c.cell.col)); }, {}, 3);
  List_AddRows(list, 4);
  Win_Show(dlg);
  EXPECT_EQ(ui.rows(2601)[3], "3.0 | 3.1 | 3.2");
  HitsUntilOK();
  EXPECT_EQ(List_SelectedCell(list), (ListCell{1, 2}));
  const Rect above = List_CellRect(list, {0, 1}), cell = List_CellRect(list, {1, 2});
  EXPECT_EQ((Point{cell.left, cell.top}), (Point{above.right, above.bottom}));
}

TEST(Lists, AWholeCellComesBeforeTheBeginningOfAnother) {
  for (const int from : {0, 2, 12}) {
    UiScript ui;
    ui.key("1").click(OK);
    const DlgScope dlg(twoLists);
    constexpr int inARow = 10;
    CellList list(2601, nullptr, {}, inARow);
    List_AddRows(list, 2);
    for (int n = 0; n < 2 * inARow; ++n) List_SetCell(list, {n / inARow, n % inARow}, std::to_string(n));
    List_SelectCell(list, {from / inARow, from % inARow});
    DlgItem_SelectText(2601);
    HitsUntilOK();
    EXPECT_EQ(List_SelectedCell(list), (ListCell{0, 1})) << from;
  }
}

TEST(Lists, RowsWithoutAWindow) {
  CellList list;
  EXPECT_EQ(List_AddRows(list, 1), 0);
  for (const char* name : {"Ben", "Cleo", "Dan"}) List_AddRow(list, name);
  List_SetCellAs(list, {0, 0}, 77);
  EXPECT_EQ(List_AddRows(list, 2, 1), 1);
  EXPECT_EQ(List_CellAs<int>(list, {0, 0}), 77);
  EXPECT_EQ(List_CellAs<int>(list, {1, 0}), std::nullopt);
  EXPECT_EQ(List_GetCell(list, {3, 0}), "Ben");
  List_SelectRow(list, 4);
  EXPECT_EQ(List_FirstSelected(list), 4);
  List_DeleteRows(list, 1, 9);
  EXPECT_EQ(List_CountRows(list), 6);
  List_DeleteRows(list, 2, 1);
  EXPECT_EQ(List_GetCell(list, {1, 0}), "Ben");
  EXPECT_EQ(List_FirstSelected(list), -1);  // every change of the rows clears it
  List_DeleteRows(list);
  EXPECT_EQ(List_CountRows(list), 0);
}

TEST(Lists, ShowKeepsTheSelectedPosition) {
  const DlgScope dlg(twoLists);
  RowList<Area> list(2601, Columns());
  list.Show(areas);
  List_SelectRow(list, 5);
  list.Show({areas.begin() + 1, areas.end()});
  EXPECT_EQ(list.Selected()->id, "SO");
  list.Show({areas.begin(), areas.begin() + 3});
  EXPECT_EQ(list.Selected(), nullptr);
}

TEST(Lists, AListAndItsWindowEndInAnyOrder) {
  CellList survivor;
  UiScript ui;
  {
    const DlgScope dlg(twoLists);
    {
      RowList<Area> gone(2601, Columns());
      gone.Show(areas);
      Win_Show(dlg);
      EXPECT_EQ(ui.rows(2601).size(), areas.size());
    }
    EXPECT_EQ(ui.rows(2601).size(), 0u);
    survivor = CellList(2602, nullptr);
    List_AddRow(survivor, "Ann");
    ui.row(2602, 0).click(OK);
    HitsUntilOK();
  }
  EXPECT_EQ(List_FirstSelected(survivor), 0);
  List_AddRow(survivor, "Bob");
  EXPECT_EQ(List_GetCell(survivor, {1, 0}), "Bob");
}

TEST(Lists, RowsAreDropped) {
  UiScript ui;
  ui.dragRow(2601, 3, 2602, 1).dragRow(2602, 1, 1064).dragRow(2602, 0, 2602, 9);
  const DlgScope dlg(twoLists);
  RowList<Area> list(2601, Columns());
  list.Show(areas);
  CellList chosen(2602, nullptr);
  for (const char* name : {"Ann", "Bob", "Cleo"}) List_AddRow(chosen, name);
  List_EnableDrag(list);
  List_EnableDrag(chosen);
  struct {
    ItemId item, from;
    int fromRow, toRow;
  } const drops[] = {{2602, 2601, 3, 1}, {1064, 2602, 1, -1}, {2602, 2602, 0, 2}};
  for (const auto& drop : drops) {
    EXPECT_EQ(Dlg_Modal(), drop.from);  // the press
    EXPECT_EQ(Dlg_Modal(), drop.item);
    const DlgEvent& e = Dlg_Event();
    EXPECT_EQ(e.what, DlgEvent::Dropped);
    EXPECT_EQ(std::tuple(e.from, e.fromRow, e.toRow), std::tuple(drop.from, drop.fromRow, drop.toRow));
  }
}
