#include "forms/designer/form_editor.h"

#include <gtest/gtest.h>

#include "forms/storage/form_document.h"
#include "session/session.h"
#include "students/custom_fields.h"
#include "support/district.h"

namespace {
// A catalogue of its own: bus lists with a table of stops.
void nextStop(const Form&, FormItem& copy, bool right) { copy.customField += right ? 1 : 10; }
constexpr ItemKind kinds[] = {{.number = 10, .width = 10, .name = "Text", .text = "Text..."},
                              {11, 30, "Line"},
                              {.number = 12, .width = 4, .name = "<<Stop>>", .step = nextStop},
                              {20, 20, "Table"}};
const FormType BusLists{.root = "BusList", .kinds = kinds, .text = 10, .line = 11, .rectangle = -1, .group = 20};
constexpr Rect page{0, 0, 612, 792};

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
    return editor.release(to, page);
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

TEST_F(Editor, AltSendsToTheBackAndLeavingTheSurfaceDeletes) {
  text({10, 10, 60, 30});
  text({10, 10, 70, 30});
  editor.press({20, 20}, false, true);
  EXPECT_FALSE(editor.dragging());
  EXPECT_EQ(at(0).right, 70);
  drag({20, 20}, {20, 20});
  EXPECT_EQ(selected(), Slots{1}) << "the other one lies above now";
  editor.selectAll();
  drag({20, 20}, {-300, 20});
  EXPECT_EQ(selected(), Slots{0}) << "only the item under the pointer goes";
  EXPECT_EQ(form.items[1].kind, -1);
  EXPECT_EQ(text({0, 0, 5, 5}), 1);
}

TEST_F(Editor, GroupsHoldTogether) {
  const int box = editor.add(part(1, "BOX", {100, 100, 300, 200}));
  const int name = editor.add(part(1, "Name", {110, 110, 200, 125}));
  const int stop = editor.add(part(2, "Stop", {400, 110, 450, 125}));
  const int heading = text({100, 80, 300, 95});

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
  EXPECT_EQ(at(heading).left, 100);

  EXPECT_TRUE(editor.duplicate(false));
  EXPECT_EQ(UsedSlots(form), 4);
  editor.add(part(2, "BOX", {390, 100, 500, 200}));
  editor.selectAll();
  drag({150, 85}, {150, 85}, true);
  editor.remove();
  ASSERT_EQ(UsedSlots(form), 1) << "both groups go with their boxes";
  EXPECT_EQ(form.items[static_cast<std::size_t>(heading)].kind, 10);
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
  select({0, 3});
  editor.align(Edge::Bottom);
  EXPECT_EQ(at(3), (Rect{31, -29, 51, 30}));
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
  const int words = text({10, 10, 60, 30}), line = editor.add({&kinds[1]}, {10, 40, 200, 42});
  editor.selectNew();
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
      {all, "Period Attendance Summary: Absent >=2.0 Excused Day12-40 Per:All Reas:All"},
      {daily, "AM/PM Attendance Summary and Student Details: Tardy >=2.0 Excused Day12-40 Only Count Full Days"},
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
