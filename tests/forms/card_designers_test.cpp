#include <gtest/gtest.h>

#include <algorithm>

#include "forms/designer/form_grids.h"
#include "forms/designer/item_choosers.h"
#include "forms/report_cards/class_table.h"
#include "forms/report_cards/report_card_designer.h"
#include "forms/standards_cards/standards_card_designer.h"
#include "forms/storage/form_templates.h"
#include "platform/dialogs.h"
#include "sql/names.h"
#include "standards/sb_definitions.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

using namespace forms;

namespace {
enum : ItemId { done = 1, save = 1061, name = 1101, across = 2501, choices = 2601, page = 2702 };
using Rows = std::vector<std::string>;

struct CardDesigners : testing::Test {
  CardDesigners() { TestDatabase_Open(); }
  void SetUp() override {
    TestDatabase_Make({&names::Templates_ReportCardForms, &names::Templates_StandardsBenchmarkForms,
                       &names::CustomFields_TableDescriptions, &names::CustomFields_TableListing,
                       &names::CustomFields_StudentData, &names::Courses, &names::CourseSections});
    SessionPrivileges.Grades = SessionPrivileges.StandardsAndBenchmarks = 1;
    for (TableName* table : AllTableNames())
      if (std::string_view(table->base()).starts_with("SB_")) TestDatabase_Make({table});
    SqlErrorList e;
    SqlDefaultConnection.run(
        e, "INSERT IGNORE INTO `" + names::Courses.text() + "` (CourseNum, CourseName) VALUES (2, 'ART'), (3, 'BAND')");
    definitions = LoadSBDefinitions().value();
  }
  void TearDown() override { SessionPrivileges = {}; }

  void store(SBKind kind, std::vector<SBDefinition> members) {
    const SBDefinitions::Family family{SBKey_Parent(kind, members.front().key), members};
    ASSERT_TRUE(definitions.replace(kind, {&family, 1}));
  }
  // Reading has two benchmarks, and the first has an instance. Writing has no standard.
  void define() {
    store(SBKind::SubjectArea, {{{"R"}, "Reading"}, {{"W"}, "Writing"}});
    store(SBKind::BenchmarkGroup, {{{.group = "K"}, "Primary"}});
    store(SBKind::Standard, {{{"R", "1"}, "Reads"}});
    store(SBKind::Benchmark, {{{"R", "1", "K", "a"}, "Knows letters"}, {{"R", "1", "K", "b"}, "Knows sounds"}});
    store(SBKind::BenchmarkInstance, {{{"R", "1", "K", "a", "G001"}, "All 26"}});
    store(SBKind::ResultDef, {{{.area = "R", .symbol = "M"}, "Meets"}});
  }

  UiScript& place(const FormType& type, std::string_view kind) {
    const auto all = FormChoices(Form(type));
    return ui.row(choices, static_cast<int>(std::ranges::find(all, kind, &FormChoice::name) - all.begin()))
        .key("Return");
  }
  UiScript& saveAndLeave() { return ui.click(save).type(name, "Card").click(OK).click(done); }
  static std::vector<FormItem> saved(const FormType& type) {
    Form form(type);
    form.name = "Card";
    EXPECT_TRUE(ReadTemplate(form));
    return form.items;
  }
  static Point on(int x, int y) { return {8 + x * 96 / 72, 8 + (y + FormPrintsBelow) * 96 / 72}; }

  TestDistrict district;
  SBDefinitions definitions;
  UiScript ui;
};
}  // namespace

TEST(CardTables, AClassTableHasTheColumnsOfItsScheme) {
  Rows shown;
  Form form(ReportCardForms);
  FormEditor editor(form);
  editor.addAll({10, 20}, ClassTable({}, editor.newGroup()));
  editor.selectNew();
  for (const FormItem& item : form.items) shown.push_back(item.text.value_or(item.group.field));
  EXPECT_EQ(shown,
            (Rows{"BOX",     "Course Name", "Teacher", "Q1Grade",   "Q2Grade", "S1ExGrade", "S1Grade", "Q3Grade",
                  "Q4Grade", "S2ExGrade",   "S2Grade", "YrExGrade", "YrGrade", "Q1",        "Q2",      "Ex",
                  "S1",      "Q3",          "Q4",      "Ex",        "S2",      "Ex",        "Yr",      "Comment"}));
  EXPECT_EQ(form.items[7].rect, moved({168 + 17 * 6, 1, 184 + 17 * 6, 14}, 10, 20));
  EXPECT_EQ(form.items[17].rect, moved({168 + 17 * 6, -14, 184 + 17 * 6, -1}, 10, 20));
  EXPECT_EQ(editor.selected().size(), 1u) << "the box, without the headings";
  EXPECT_EQ(ClassTable({.scheme = HexHexTri}, 1).size(), 30u);
  EXPECT_EQ(ClassTable({.scheme = HexHexHexSem}, 1).size(), 28u);
  EXPECT_EQ(ClassTable({false, false, false, false}, 1).size(), 1u);
}

TEST(CardTables, AttendanceGrids) {
  const struct {
    const FormType& type;
    GridOf terms;
    std::size_t items;
    int width;
    const char* lastTerm;
  } cases[] = {{ReportCardForms, GridOf::Quarters, 25, 227, "Yr"},
               {ReportCardForms, GridOf::Trimesters, 21, 198, "Yr"},
               {SnBForms, GridOf::Quarters, 21, 198, "Q4"},
               {SnBForms, GridOf::Trimesters, 17, 169, "T3"}};
  for (const auto& c : cases) {
    const auto items = AttendanceGrid(c.type, c.terms);
    ASSERT_EQ(items.size(), c.items);
    EXPECT_EQ(items[0].rect, (Rect{0, 0, c.width, 86}));
    const FormItem& lastCell = items[(c.items - 5) / 4 * 3];
    EXPECT_EQ(lastCell.attendance, (AttendanceCriteria{'T', 'B', c.lastTerm}));
    EXPECT_EQ(lastCell.rect, (Rect{c.width - 32, 65, c.width - 4, 80}));
  }
}

TEST(CardTables, ACopyCountsWhatComesNext) {
  const struct {
    AttendanceCriteria from;
    bool right;
    AttendanceCriteria to;
  } cases[] = {{{'P', 'E', "Q1"}, false, {'A', 'B', "Q1"}}, {{'A', 'U', "Q1"}, false, {'T', 'U', "Q1"}},
               {{'T', 'U', "Q1"}, false, {'P', 'U', "Q1"}}, {{'A', 'E', "Q2"}, true, {'A', 'E', "Q3"}},
               {{'A', 'E', "Q4"}, true, {'A', 'E', "Yr"}},  {{'A', 'E', "S2"}, true, {'A', 'E', "Yr"}},
               {{'A', 'E', "T3"}, true, {'A', 'E', "Yr"}},  {{'A', 'E', "H6"}, true, {'A', 'E', "Yr"}},
               {{'A', 'E', "Yr"}, true, {'A', 'E', "Yr"}},  {{'A', 'E', ""}, true, {'A', 'E', ""}}};
  for (const auto& c : cases) {
    Form form(ReportCardForms);
    form.items = {{.kind = ReportCardForms.attendance, .attendance = c.from}};
    FormEditor editor(form);
    editor.selectAll();
    editor.duplicate(c.right);
    EXPECT_EQ(form.items.at(1).attendance, c.to) << c.from.figure << c.from.term.c_str();
  }
}

TEST_F(CardDesigners, ResultsAndSeparatorsGoIntoAClassTableOnly) {
  define();
  ui.check([&] { EXPECT_EQ(ui.title(), "Design Report Card Form - (Untitled)"); });
  place(ReportCardForms, "<<Class Separator>>").answer("inside the box of a group");
  place(ReportCardForms, "Class").pick(2701, "Hex Hex Tri").click(1001).click(1002).click(1003).click(1004).click(OK);
  place(ReportCardForms, "<<Class Standard Result>>")
      .check(
          [&] { EXPECT_FALSE(ui.visible(2704) || ui.visible(2705)) << "no benchmark, and the course is the instance"; })
      .pick(2706, "T2")
      .click(OK)
      .doubleClickAt(page, on(45, 45))
      .pick(2707, "Checkbox")
      .click(OK)
      .check([&] {
        EXPECT_EQ(ui.rows(page), (Rows{"T2", "Reading: Reads"}));
      })
      .clickAt(page, on(37, 100));
  place(ReportCardForms, "<<Class Separator>>");
  saveAndLeave();
  RunDesignReportCardForms();

  const auto items = saved(ReportCardForms);
  ASSERT_EQ(items.size(), 3u);
  EXPECT_EQ(items[1].group, (GroupPart{1, HexHexTri, "STD_RESULT"}));
  EXPECT_EQ(items[1].sb, (SBItemReference{{"R", "1"}, "T2", true, SBItemReference::AsCheckbox}));
  EXPECT_EQ(items[2].group.field, "LINE");
  EXPECT_EQ(items[2].rect.height(), 2);
}

TEST_F(CardDesigners, WithoutDefinitionsThereAreNoResultsToPlace) {
  place(ReportCardForms, "Class").click(OK);
  place(ReportCardForms, "<<Class Benchmark Comment>>").answer("definitions are not complete");
  ui.click(done).answer("Save changes?", "No");
  RunDesignReportCardForms();
  ui.answer("No subject areas have been defined.");
  DesignSBReportCardsCommand();
}

TEST_F(CardDesigners, BenchmarksAreCopiedOnAndChangedTogether) {
  define();
  store(SBKind::Standard, {{{"R", "1"}, "Reads"}, {{"R", "2"}, "Listens"}, {{"R", "3"}, "Speaks"}});
  store(SBKind::Benchmark, {{{"R", "3", "K", "c"}, "Takes turns"}});
  place(SnBForms, "<<Benchmark>>").click(OK);
  place(SnBForms, "<<Benchmark Result>>")
      .pick(2701, "W Writing")
      .click(OK)
      .answer("A valid standard has not been specified")
      .pick(2701, "R Reading")
      .pick(2705, "G001 All 26")
      .pick(2706, "Q4")
      .click(OK)
      .key("Ctrl+Shift+D")
      .key("Ctrl+D", 3)
      .check([&] {
        EXPECT_EQ(ui.rows(page), (Rows{"Knows letters", "Q4 | Yr", "Yr", "Yr", "Reading: Takes turns"}));
      })
      .click(save)
      .type(name, "Card")
      .click(OK)
      .check([&] {
        const auto items = saved(SnBForms);
        EXPECT_EQ(items.at(2).sb, (SBItemReference{{"R", "1", "K", "a", "G001"}, "Yr"}));
        ASSERT_EQ(items.size(), 5u) << "nothing follows on the area's last one";
        EXPECT_EQ(items.at(4).sb, (SBItemReference{{"R", "3", "K", "c"}, "Yr"})) << "under the next standard";
        EXPECT_EQ(items.at(3).sb, (SBItemReference{{"R", "1", "K", "b"}, "Yr"})) << "it lacks that instance";
      })
      .clickAt(page, on(300, 300))
      .key("Ctrl+A")
      .doubleClickAt(page, on(50, 40))
      .pick(2704, "b Knows sounds")
      .click(OK)
      .check([&] {
        EXPECT_EQ(ui.rows(page), (Rows{"Knows sounds", "Q4 | Yr", "Reading: Knows sounds | Yr", "Yr"}));
      })
      .click(done)
      .answer("Save changes?", "No");
  DesignSBReportCardsCommand();
}

TEST_F(CardDesigners, ResultsGoWithTheNameInTheirLine) {
  define();
  const auto lineOf = [](const char* benchmark, int top) {
    const SBItemReference sb{{"R", "1", "K", benchmark}};
    return std::vector<FormItem>{{.kind = 21, .rect = {36, top, 200, top + 15}, .sb = sb},
                                 {.kind = 22, .rect = {210, top, 240, top + 15}, .sb = sb}};
  };
  const struct {
    std::vector<FormItem> other;
    const char* resultBelow;
  } cases[] = {{lineOf("a", 80), "a"}, {lineOf("b", 80), "b"}, {{lineOf("a", 80)[1]}, "b"}};
  for (const auto& c : cases) {
    Form form(SnBForms);
    form.definitions = &definitions;
    form.items = lineOf("a", 40);
    form.items.insert(form.items.end(), c.other.begin(), c.other.end());
    form.name = "Card";
    ASSERT_EQ(WriteTemplate(form, "Card", true, false), Stored::Yes);
    ui.row(2601, 0)
        .key("Return")
        .doubleClickAt(page, on(50, 45))
        .pick(2704, "b Knows sounds")
        .click(OK)
        .click(save)
        .click(done);
    DesignSBReportCardsCommand();
    const auto items = saved(SnBForms);
    EXPECT_EQ(items.at(1).sb.benchmark.str(), "b");
    EXPECT_EQ(items.back().sb.benchmark.str(), c.resultBelow);
  }
}

TEST_F(CardDesigners, CourseItemsShareTheirCoursesAndKeepTheirTerms) {
  define();
  place(SnBForms, "<<Course Name>>").row(2601, 1).click(OK);
  place(SnBForms, "<<Course Comment>>")
      .pick(2701, "S1")
      .click(OK)
      .answer("Please select a course(s) from the list.")
      .doubleClick(2601, 1)
      .check([&] {
        EXPECT_EQ(ui.rows(page), (Rows{"ART", "S1 Comment", "ART"}));
      })
      .key("Ctrl+A")
      .key("Return")
      .check([&] { EXPECT_EQ(ui.title(), "Select A Course(s) For Multiple Items"); })
      .row(2601, 2, "Ctrl")
      .check([&] { EXPECT_EQ(ui.text(2503), "ART, BAND"); })
      .click(OK);
  saveAndLeave();
  DesignSBReportCardsCommand();

  const auto items = saved(SnBForms);
  EXPECT_EQ(items.at(0).courses, (CourseSelection{{2, 3}}));
  EXPECT_EQ(items.at(1).courses, (CourseSelection{{2, 3}, "S1"}));
}

TEST_F(CardDesigners, AtMostThirtyCourses) {
  CourseSelection courses;
  ui.row(2601, 0).row(2601, 30, "Shift").answer("Please select up to 30 courses.").click(OK);
  EXPECT_TRUE(PickCourses(courses, GradeTerm::Asked, ""));
  EXPECT_EQ(courses.numbers.back(), 30);
  EXPECT_EQ(courses.term, "Yr");
}

TEST_F(CardDesigners, AttendanceCriteriaOpenOnWhatIsOffered) {
  AttendanceCriteria criteria;
  ui.check([&] { EXPECT_FALSE(ui.enabled(2702)); }).click(OK);
  EXPECT_TRUE(PickAttendanceCriteria(criteria, WholeYear::Offered));
  EXPECT_EQ(criteria, (AttendanceCriteria{'P', 'E', "Yr"}));
  ui.pick(2701, "Times Tardy").pick(2702, "Unexcused").click(OK);
  EXPECT_TRUE(PickAttendanceCriteria(criteria, WholeYear::NotOffered));
  EXPECT_EQ(criteria, (AttendanceCriteria{'T', 'U', "S1"}));
}
