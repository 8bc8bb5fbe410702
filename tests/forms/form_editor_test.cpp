#include "forms/designer/form_editor.h"

#include <gtest/gtest.h>

#include "forms/storage/form_document.h"
#include "session/session.h"
#include "students/records/custom_fields.h"
#include "support/district.h"

namespace {
// A catalog for this test: bus lists with a table of stops.
bool nextStop(const Form&, FormItem& copy, bool right) {
  copy.customField += right ? 1 : 10;
  return copy.customField < 30;
}
constexpr ItemKind kinds[] = {{.number = 10, .width = 10, .name = "Text", .text = "Text..."},
                              {11, 30, "Line"},
                              {.number = 12, .width = 4, .name = "<<Stop>>", .step = nextStop},
                              {13, 10, "Rectangle"},
                              {20, 20, "Table"}};
const FormType BusLists{.root = "BusList", .kinds = kinds, .text = 10, .line = 11, .rectangle = 13, .group = 20};

FormItem part(int group, const char* field, Rect at) {
  return {.kind = 20, .rect = at, .group = {.id = group, .field = field}};
}

struct Editor : testing::Test {
  Form form{BusLists};
  FormEditor editor{form};
  int text(Rect at) { return editor.add({&kinds[0]}, at); }
  const Rect& at(int slot) const { return form.items[static_cast<std::size_t>(slot)].rect; }
  void select(std::initializer_list<int> slots) {
    editor.clearSelection();
    for (const int slot : slots) {
      const Point there{at(slot).left + 1, at(slot).top + 1};
      drag(there, there, true);
    }
  }
  bool drag(Point from, Point to, bool shift = false) {
    editor.press(from, shift, false);
    return editor.release(to);
  }
  std::vector<int> selected() const { return {editor.selected().begin(), editor.selected().end()}; }
};
using Slots = std::vector<int>;
}  // namespace

TEST_F(Editor, TheMouseSelectsMovesAndResizes) {
  text({10, 10, 60, 30});
  text({40, 20, 90, 40});
  drag({50, 25}, {50, 25});
  EXPECT_EQ(selected(), Slots{1}) << "the upper one";
  drag({15, 15}, {15, 15}, true);
  EXPECT_EQ(selected(), (Slots{0, 1}));
  drag({15, 15}, {25, 12});
  EXPECT_EQ(at(0), (Rect{20, 7, 70, 27}));
  EXPECT_EQ(at(1), (Rect{50, 17, 100, 37}));
  drag({99, 36}, {109, 41});
  EXPECT_EQ(at(0), (Rect{20, 7, 80, 32})) << "all selected grow alike";
  drag({109, 41}, {0, 0});
  EXPECT_EQ(at(1), (Rect{50, 17, 51, 18})) << "nothing disappears";
  drag({300, 300}, {45, 10});
  EXPECT_EQ(selected(), Slots{1}) << "a band drawn to the left and up";
  drag({400, 400}, {400, 400}, true);
  EXPECT_EQ(selected(), Slots{1}) << "Shift keeps them";
  drag({400, 400}, {400, 400});
  EXPECT_EQ(selected(), Slots{});
}

TEST_F(Editor, AltSendsToTheBackAndLeavingThePaperDeletes) {
  text({10, 10, 60, 30});
  text({10, 10, 70, 30});
  editor.press({20, 20}, false, true);
  EXPECT_FALSE(editor.dragging());
  EXPECT_EQ(at(0).right, 70);
  drag({20, 20}, {20, 20});
  EXPECT_EQ(selected(), Slots{1}) << "the other one lies above now";
  editor.selectAll();
  editor.remember();
  drag({20, 20}, {-300, 20});
  EXPECT_EQ(selected(), Slots{0}) << "only the item under the pointer goes";
  EXPECT_EQ(form.items[1].kind, -1);
  EXPECT_TRUE(editor.undo());
  EXPECT_EQ(UsedSlots(form), 2);
}

TEST_F(Editor, FramesAreTakenByTheirBorder) {
  text({20, 20, 60, 40});
  editor.add({.kind = 13, .rect = {10, 10, 200, 100}});
  drag({30, 30}, {35, 30});
  EXPECT_EQ(at(0).left, 25);
  drag({100, 11}, {110, 11});
  EXPECT_EQ(at(1).left, 20);
  editor.sendToBack();
  EXPECT_EQ(at(0).left, 20);
  EXPECT_EQ(selected(), Slots{0});
}

TEST_F(Editor, WhatLiesOffThePaperIsBroughtBack) {
  text({100, 700, 200, 715});
  editor.setPaper(2, 1);
  drag({110, 705}, {120, 690});
  EXPECT_EQ(at(0).top, 685) << "it was outside already";
  drag({120, 690}, {120, 300});
  drag({120, 300}, {120, 900});
  EXPECT_EQ(UsedSlots(form), 0);
}

TEST_F(Editor, EveryChangeCanBeTakenBack) {
  text({10, 10, 60, 30});
  text({10, 40, 60, 60});
  const std::vector<FormItem> whole = form.items;
  editor.selectAll();
  editor.remember();
  editor.remove();
  editor.remember();
  EXPECT_EQ(UsedSlots(form), 0);
  EXPECT_TRUE(editor.undo());
  EXPECT_EQ(form.items, whole);
  EXPECT_EQ(selected(), (Slots{0, 1})) << "as they were selected";

  for (int n = 0; n < 200; ++n) {
    editor.nudge(1, 0);
    editor.remember();
  }
  editor.setPaper(2, 2);
  EXPECT_TRUE(editor.undo());
  EXPECT_EQ(form.orientation, 1);
  EXPECT_TRUE(editor.undo());
  EXPECT_EQ(form.items, whole) << "an arrow that is held is one step";
  EXPECT_TRUE(editor.redo());
  EXPECT_EQ(at(0).left, 210);
  EXPECT_TRUE(editor.redo());
  EXPECT_FALSE(editor.redo());
  EXPECT_EQ(form.orientation, 2);
}

TEST_F(Editor, GroupsHoldTogether) {
  const int box = editor.add(part(1, "BOX", {100, 100, 300, 200}));
  const int name = editor.add(part(1, "Name", {110, 110, 200, 125}));
  const int stop = editor.add(part(2, "Stop", {400, 110, 450, 125}));
  const int heading = text({112, 85, 200, 99});
  const int title = text({100, 84, 300, 99});

  EXPECT_TRUE(drag({150, 120}, {155, 130}));
  EXPECT_EQ(at(name), (Rect{115, 120, 205, 135}));
  EXPECT_FALSE(drag({150, 125}, {150, 300})) << "no item leaves the box";
  EXPECT_EQ(at(name), (Rect{115, 120, 205, 135}));
  select({name, stop});
  EXPECT_FALSE(editor.move(1, 0)) << "items of two groups";

  drag({250, 180}, {250, 180});
  EXPECT_EQ(selected(), Slots{}) << "a box is taken by its border";
  EXPECT_TRUE(drag({250, 101}, {260, 101}));
  EXPECT_EQ(at(box), (Rect{110, 100, 310, 200}));
  EXPECT_EQ(at(name), (Rect{125, 120, 215, 135})) << "the box takes its items along";
  EXPECT_EQ(at(heading).left, 122) << "and the headings that stand on it";
  EXPECT_EQ(at(title).left, 100);

  EXPECT_TRUE(editor.duplicate(false));
  EXPECT_EQ(UsedSlots(form), 8) << "a table is copied whole";
  EXPECT_EQ(selected().size(), 1u);
  EXPECT_EQ(editor.firstSelected().group.id, 3);
  EXPECT_EQ(editor.firstSelected().rect, moved(at(box), 0, 101));
  select({name});
  EXPECT_FALSE(editor.duplicate(false)) << "a part of it is not";

  editor.selectAll();
  const Rect before = at(name);
  EXPECT_TRUE(editor.move(3, 0)) << "whole tables move together";
  EXPECT_EQ(at(name), moved(before, 3, 0));
  drag({250, 90}, {250, 90}, true);
  editor.remember();
  editor.remove();
  ASSERT_EQ(UsedSlots(form), 1);
  EXPECT_EQ(form.items[static_cast<std::size_t>(title)].kind, 10);

  editor.undo();
  drag({250, 101}, {250, 900});
  EXPECT_EQ(form.items[static_cast<std::size_t>(name)].kind, -1) << "dragged off the paper it goes whole too";
}

TEST_F(Editor, CopiesStepOn) {
  editor.add({.kind = 12, .rect = {10, 10, 30, 30}, .customField = 1});
  editor.selectNew();
  EXPECT_TRUE(editor.duplicate(false));
  EXPECT_EQ(selected(), Slots{1});
  EXPECT_EQ(at(1), (Rect{10, 31, 30, 51}));
  EXPECT_EQ(form.items[1].customField, 11);
  form.items[1].rect.bottom = 90;
  editor.selectAll();
  EXPECT_TRUE(editor.duplicate(true));
  EXPECT_EQ(at(3), (Rect{31, 31, 51, 90})) << "as far as the first one is wide";
  EXPECT_EQ(form.items[3].customField, 12);
  select({3, 0});
  editor.align(Edge::Bottom);
  EXPECT_EQ(at(0), (Rect{10, 70, 30, 90})) << "to the one that was clicked first";
  select({0, 3});
  form.items[3].customField = 20;
  EXPECT_FALSE(editor.duplicate(false)) << "nothing follows on the last one";
  EXPECT_EQ(UsedSlots(form), 4);
}

TEST_F(Editor, FullFormsTakeNothingMore) {
  for (int n = 0; n < MaxFormItems - 2; ++n) text({0, n, 10, n + 1});
  const std::vector<FormItem> table = {part(1, "BOX", {0, 0, 100, 50}), part(1, "Name", {5, 5, 50, 20}),
                                       part(1, "Stop", {50, 5, 90, 20})};
  editor.selectNew();
  editor.addAll({300, 400}, table);
  editor.selectNew();
  EXPECT_EQ(selected(), Slots{998}) << "of a group the box alone";
  EXPECT_EQ(at(999), (Rect{305, 405, 350, 420}));
  EXPECT_EQ(text({0, 0, 5, 5}), -1);
  select({0});
  EXPECT_FALSE(editor.duplicate(false));
  EXPECT_EQ(form.items.size(), 1000u);
}

TEST_F(Editor, WordsAndLooks) {
  const int words = text({10, 10, 60, 30}), line = editor.add({&kinds[1]}, {10, 40, 200, 42}),
            other = text({10, 50, 60, 70});
  select({words, line});
  editor.setFont({.weight = 700, .faceName = "Times New Roman"}, 14);
  editor.setAlignment(AlignedCenter);
  editor.setFrame(1);
  const FormItem &text = form.items[static_cast<std::size_t>(words)],
                 &shape = form.items[static_cast<std::size_t>(line)];
  EXPECT_EQ(text.font.faceName, "Times New Roman");
  EXPECT_EQ(text.pointSize, 14);
  EXPECT_EQ(shape.font.faceName, "Arial");
  EXPECT_EQ(shape.alignment, AlignedDefault);
  EXPECT_EQ(shape.frame, 1);
  editor.selectAll();
  LogFont face = text.font;
  face.faceName = "Courier New";
  editor.setFont(face, 14);
  EXPECT_EQ(form.items[static_cast<std::size_t>(other)].font, (LogFont{.faceName = "Courier New"})) << "the face alone";
  EXPECT_EQ(form.items[static_cast<std::size_t>(other)].pointSize, 9);

  select({words});
  form.items[0].text.reset();
  form.changed = false;
  editor.setText("Stop | at\tMain Street");
  EXPECT_EQ(text.text, "Stop  atMain Street");
  EXPECT_TRUE(form.changed);
  editor.fitText();
  const int fitted = at(words).right;
  editor.setText("Stop");
  editor.fitText();
  EXPECT_LT(at(words).right, fitted);
  EXPECT_GT(at(words).right, 14);

  select({other});
  editor.setText("The stop at Main Street");
  EXPECT_GT(at(other).right, 100) << "a new one grows";
  editor.setText("The stop at Main Street, corner of Elm Street");
  EXPECT_LT(at(other).right, 200) << "later it keeps its width";

  select({words});
  editor.setText("");
  ASSERT_TRUE(Form_FromXml(form, Form_ToXml(form)));
  for (const FormItem& stored : form.items) EXPECT_NE(SurfaceText(form, stored), "Text") << "it was emptied";
}

TEST(StudentForms, OfferWhatStateRightsAndBuildingAllow) {
  const TestDistrict district;
  const CustomFieldSet fields({{.CustomFieldNum = 12, .ColumnName = "Bus Stop"}, {.CustomFieldNum = 4}});
  Form form(StuInfoForms);
  form.customFields = &fields;
  const auto offered = [&](int state, std::string_view name) {
    StateSelector = static_cast<std::int16_t>(state);
    const auto choices = FormChoices(form);
    return std::ranges::count(choices, name, &FormChoice::name);
  };
  SessionPrivileges = {};
  EXPECT_EQ(offered(1, "<<Last Physical Date>>"), 0);
  EXPECT_EQ(offered(1, "<<Per Attend - Reasons>>"), 0);
  SessionPrivileges.Health = SessionPrivileges.PeriodAttendance = 2;
  EXPECT_EQ(offered(1, "<<Last Physical Date>>"), 1);
  EXPECT_EQ(offered(1, "<<Per Attend - Reasons>>"), 1);
  EXPECT_EQ(offered(1, "<<Health - Other>>"), 0);
  EXPECT_EQ(offered(1, "<<Bus Stop>>"), 1);
  for (const int state : {1, 2, 4, 5, 6}) EXPECT_EQ(offered(state, "<<State ID>>"), 1) << state;
  EXPECT_EQ(offered(2, "<<ID #>>"), 0);
  EXPECT_EQ(offered(4, "<<ID #>>"), 1);
  EXPECT_EQ(offered(4, "<<Resident>>"), 0);
  SessionPrivileges = {};
  StateSelector = 0;
}

TEST(StudentForms, SurfaceTexts) {
  const CustomFieldSet fields({{.CustomFieldNum = 12, .ColumnName = "Bus Stop"}});
  Form form(StuInfoForms);
  form.customFields = &fields;
  const FormItem summary{.kind = 138,
                         .summary = {"YN", "12", "40", "2", "2.0", "1", "5", "1", "1001" + std::string(96, '0')}};
  FormItem daily = summary, all = summary;
  daily.kind = 143;
  daily.summary[SummaryFlags] = "YYY";
  all.summary[SummaryPeriod] = "1";
  all.summary[SummaryCompare] = all.summary[SummaryExcused] = "3";
  all.summary[SummaryReasons] = std::string(100, '1');
  const std::pair<FormItem, const char*> cases[] = {
      {{.kind = 0}, "Text"},
      {{.kind = 0, .text = "Dear"}, "Dear"},
      {{.kind = 7}, "<<Stu ID>>"},
      {{.kind = 1}, ""},
      {{.kind = 132}, "<<Last Physical>>"},
      {{.kind = 62, .customField = 12}, "<<Bus Stop>>"},
      {{.kind = 62, .customField = 13}, ""},
      {{.kind = 3, .group = {.field = "Name (All)"}}, "<<Name (All)>>"},
      {{.kind = 3, .group = {.field = "BOX"}}, ""},
      {{.kind = 3, .text = "Phone", .group = {.field = "TXT"}}, "Phone"},
      {summary, "Period Attendance Summary: Absent >=2.0 Excused Day12-40 Per:3 Reas:0,3"},
      {all, "Period Attendance Summary: Absent =2.0 Exc/Unexc Day12-40 Per:All Reas:All"},
      {daily,
       "Prints nothing: AM/PM Attendance Summary and Student Details: Tardy >=2.0 Excused Day12-40 Only Count Full "
       "Days"},
  };
  for (const auto& [item, text] : cases) EXPECT_EQ(SurfaceText(form, item), text) << item.kind;
  EXPECT_EQ(SlotsOf(summary), 9);
}

TEST(StudentForms, MailingLabelStaysOnThePaper) {
  Form form(StuInfoForms);
  FormEditor editor(form);
  editor.setMailingLabel(true);
  EXPECT_EQ(form.items[0].rect, (Rect{90, 723, 270, 774}));
  editor.setMailingLabel(false);
  EXPECT_FALSE(editor.hasMailingLabel());
  form.orientation = 2;
  editor.setMailingLabel(true);
  EXPECT_EQ(form.items[0].rect, (Rect{90, 543, 270, 594}));

  const struct {
    Rect placed;
    int orientation;
    Rect afterwards;
  } turns[] = {{{90, 543, 270, 594}, 1, {90, 723, 270, 774}},
               {{90, 723, 270, 774}, 2, {90, 543, 270, 594}},
               {{600, 50, 780, 101}, 1, {414, 50, 594, 101}},
               {{30, 50, 210, 101}, 2, {30, 50, 210, 101}}};
  for (const auto& turn : turns) {
    form.items[0].rect = turn.placed;
    editor.setPaper(turn.orientation, 1);
    EXPECT_EQ(form.items[0].rect, turn.afterwards);
  }
}
