#include "lists/windows/lists_window.h"

#include "list_school.h"
#include "lists/definition/settings_text.h"
#include "lists/windows/column_criteria.h"
#include "lists/windows/criteria_dialog.h"
#include "lists/windows/section_dialog.h"
#include "lists/windows/sort_dialog.h"
#include "platform/files.h"
#include "session/built_in_menus.h"
#include "support/fixed_clock.h"

namespace {
using testing::ElementsAre;
constexpr ItemId tree = 2601, printed = 2602, sortKeys = 2607, criteria = 2608, addField = 1063, clearField = 1064,
                 save = 1062, columns = 1105, mode = 2707, status = 2708;

class ListsWindow : public ListSchool {
 protected:
  ListsWindow() { BuildPopupMenus(); }

  // Types its name into the tree, which has the focus.
  UiScript& find(const char* field) { return ui.key("Home").type(field); }
  void edit(ListDefinition& list) {
    ListsDialog(list, ListChoices::load().value(), "", [&] {
      picked = list.picked;
      return true;
    });
  }
  std::vector<int> picked;

  const FixedClock clock{{2018, 3, 15}};
  UiScript ui;
};

TEST_F(ListsWindow, ANewListIsSavedPrintedAndCalledUpAgain) {
  SessionPrivileges.StudentGeneralData = 1;
  add("Berg");
  link(add("Cole", [](StudentsRow& s) { s.Grade = 10; }), {}, {.Comments = "one\ttwo"});
  ui.check([&] {
      EXPECT_EQ(ui.title(), "Lists");
      EXPECT_THAT(ui.rows(sortKeys), ElementsAre("Name (L,F)"));
      EXPECT_THAT(ui.rows(criteria), ElementsAre("Active Status: Include Active Students Only"));
      EXPECT_FALSE(ui.enabled(save));
    })
      .click(OK)
      .answer("No fields were selected for printing.")
      .row(tree, 1);
  find("Name (L,F)").key("Return").key("Return");
  find("Grade").key("Return").type(columns, "9").key("Tab").answer("room for 2 columns").type(columns, "2").check([&] {
    EXPECT_THAT(ui.rows(printed), ElementsAre("Name (L,F)", "Grade"));
  });
  ui.click(1069);
  find("Grade").type(1101, "1o").click(OK).answer("Enter a grade").type(1101, "11").type(1102, "12").click(OK);
  ui.click(OK).answer("There are no students").doubleClick(criteria, 1).type(1101, "10").click(OK);
  ui.click(save).type(1101, "Spring").click(OK).check([&] { EXPECT_EQ(ui.title(), "Lists - Spring.rpt"); });
  ui.click(OK).system("print", "all").click(OK);
  Office_Lists();
  EXPECT_EQ(ui.printed.at(0).back(), "Cole, Ann | 10");

  const fs::path file = fs::path(std::getenv("QEL_TEST_FOLDER")) / "list.txt";
  ui.doubleClick(2601, 0).doubleClick(printed, 1).row(tree, 1);
  find("Comment").key("Return").click(1001).check([&] { EXPECT_EQ(ui.title(), "Lists - Spring (modified)"); });
  ui.click(OK).system("print", "text").system("file", file.string()).click(OK);
  ui.click(Cancel)
      .answer("Save changes?", "Cancel")
      .click(Cancel)
      .answer("Save changes?", "Yes")
      .type("Notes")
      .click(OK);
  Office_Lists();
  EXPECT_THAT(SettingsText_Fetch("Notes").value_or(""), testing::HasSubstr("ListPick\tComment\r"));
  ui.doubleClick(2601, 0).pick(mode, "Random").click(Cancel);  // for one print: there is nothing to save
  Office_Lists();
  std::string text;
  ASSERT_EQ(File_ReadAll(file, text), noErr);
  EXPECT_EQ(text, "#\tLast Name\tFirst Name\tComment\r\n   1\tCole\tAnn\tone two\r\n");
}

TEST_F(ListsWindow, SomeCriteriaLiveAndDieWithTheirColumn) {
  useTests({"80100001", "80100002"});
  ListDefinition list = ListDefinition::standard();
  find("Days Absent").click(addField).click(Cancel).click(addField).click(OK).row(tree, 0);
  find("Test Score")
      .key("Return")
      .click(addField)
      .click(1001)
      .click(OK)
      .click(addField)
      .pick(2701, 2)
      .type(1107, "9.5")
      .click(OK);
  ui.row(criteria, 1)
      .click(1071)
      .answer("you must clear Days Absent from the To Print list.")
      .row(criteria, 0)
      .click(1071)
      .answer("This option is not removable")
      .pick(mode, "Random")
      .answer("Random option is not available")
      .row(printed, 0)
      .row(printed, 1, "Ctrl")
      .check([&] { EXPECT_EQ(ui.rows(criteria).at(1), "Absent: >=0 Excused Day1-255"); })
      .click(clearField)
      .check([&] {
        EXPECT_THAT(ui.rows(printed),
                    ElementsAre("Test: ACT - English: Usage/Mechanics 031517-031518, G:0-12, S:0.0-9.5"));
        EXPECT_EQ(ui.rows(criteria).size(), 2u);
      })
      .click(Cancel);
  edit(list);
  EXPECT_EQ(list.selectMode, ListDefinition::Ranges);
}

TEST_F(ListsWindow, StudentsArePickedByName) {
  add("Cole");
  add("Berg");
  ListDefinition list = listOf({FieldId::Name});
  ui.stream("Alt+C rand Return", UiScript::OneByOne).type(1106, "co");
  ui.stream("Return be Return", UiScript::OneByOne).click(1061).check([&] {
    EXPECT_THAT(ui.rows(2604), ElementsAre("Cole, Ann 9", "Berg, Ann 9"));
    EXPECT_FALSE(ui.visible(criteria));
  });
  ui.click(1072).row(tree, 1);
  find("GPA").key("Return").key("Return").answer("not available when creating lists for random students");
  ui.type(1106, "be").key("Down").key("Up").click(OK);  // without Add
  ui.click(Cancel);                                     // a changed list stays open after printing
  edit(list);
  EXPECT_THAT(picked, ElementsAre(1, 2));

  ui.check([&] { EXPECT_FALSE(ui.visible(status)); }).click(Cancel);  // of no use for picked students
  edit(list);
  list = ListDefinition::standard();
  list.unseenCriteria.parts = {{0, {FieldId::Gpa, GpaCriterion{}}}};
  ui.pick(mode, "Random").answer("a selection criterion that you can't see").click(Cancel);
  edit(list);
}

TEST_F(ListsWindow, SortKeysAreRefusedWithTheReason) {
  const ListDefinition list = ListDefinition::standard();
  const FieldCatalogue fields;
  SessionPrivileges.Health = 3;
  find("Name (L,F)").click(OK).answer("This item is already selected.").row(tree, 1);
  find("HHist Date").key("Return").answer("sufficient privileges for this item.");
  find("Birth Date").pick(2701, "yymmdd").click(OK);
  EXPECT_EQ(SortChoiceDialog(list, fields, nullptr), (ListSortKey{FieldId::BirthDate, false}));
  find("Days Absent").click(OK).answer("first add it from the Choices list");
  EXPECT_FALSE(SortChoiceDialog(list, fields, &list.sortKeys[0]));
}

TEST_F(ListsWindow, ACriterionTakesWhatItsFieldNeeds) {
  addCourses();
  for (const ActivityDef& activity : {ActivityDef{"FB", "Football"}, {"Z", "Band"}, {"OLD", "Archery"}})
    written(SqlSave_Activities_Defs(errors, activity));
  written(SqlWriteYear_Activities_YearSpecificDefs(
      errors, 2017, std::array<ActivityYearDef, 2>{{{"FB", "", 2017}, {"Z", "", 2017}}}));
  const ListChoices choices = ListChoices::load().value();
  const auto asked = [&] { return SelectionCriteriaDialog(ListDefinition::standard(), choices, nullptr); };

  find("Birth Date")
      .type(1101, "1//17")
      .type(1102, "12/31")
      .click(OK)
      .answer("Enter dates as")
      .type("2/30/17")
      .click(OK);
  EXPECT_EQ(asked(), (ListCriterion{FieldId::BirthDate, Bounds{"03/02/2017", "12/31/2017"}}));
  find("Advisor").type(1101, "Koch").click(OK).answer("\"Koch\"").type("7").click(OK);
  EXPECT_EQ(asked(), (ListCriterion{FieldId::Advisor, Bounds{"7", ""}}));
  find("Gifted").click(OK);
  EXPECT_EQ(asked(), (ListCriterion{17, Bounds{"Y", ""}}));
  find("spec ed").key("Return").key("Return");  // the heading of that name comes first
  EXPECT_EQ(asked(), (ListCriterion{107, Bounds{"Y", ""}}));
  find("HHist Category").pick(2701, "Condition").click(OK);
  EXPECT_EQ(asked(), (ListCriterion{FieldId::HealthCategory, ChosenCode{21}}));
  find("Activity").row(2602, 1).row(2602, 0).click(OK);
  EXPECT_EQ(asked(), (ListCriterion{FieldId::Activity, ChosenActivities{{"Z", "FB"}}}));
  find("Course Section")
      .key("Return")
      .click(1061)
      .pick(2702, "Semester 1")
      .click(1062)
      .doubleClick(2602, 1)
      .click(OK)
      .click(OK);
  EXPECT_EQ(asked(), (ListCriterion{FieldId::CourseSection, CourseSectionSelection{2, 1, {{12, 1}}}}));
  find("Times Tardy").click(OK).answer("add it from the Choices list to the To Print list.");
  EXPECT_FALSE(asked());

  CourseSectionSelection none;
  ui.click(OK).answer("No course sections have been selected.").click(1062).click(Cancel);
  EXPECT_FALSE(CourseSectionInfoDialog(none, SectionsNeeded::AtLeastOne));
  EXPECT_EQ(none, CourseSectionSelection{});
}

TEST_F(ListsWindow, OptionDialogsCheckTheirFieldsAndCancelChangesNothing) {
  useTests({"80100001"});
  const ListChoices choices = ListChoices::load().value();
  TestScoreCriterion test{{.atLeast = 50}, "80100001", 1, date("9/1"), date("9/30")};
  ui.type(1103, "9").type(1104, "6").click(OK).answer("The start grade is bigger").type("1");
  ui.type(1101, "10/5").click(OK).answer("The start date is later").type(1102, "10/5");
  ui.type(1106, "85.5").type(1107, "70").click(2404).click(OK);
  EXPECT_TRUE(TestScoresInfoDialog(test, choices.tests));
  EXPECT_EQ(test, (TestScoreCriterion{{ScoreRange::FromTo, 0, 70, 85.5},
                                      "80100001",
                                      1,
                                      date("10/5"),
                                      date("10/6") - 1,
                                      1,
                                      6,
                                      TestScoreCriterion::Best}));

  GpaCriterion gpa;
  ui.pick(2701, "Semesters").click(2402).click(2409).type(1101, "3.5").click(OK);
  EXPECT_TRUE(GpaInfoDialog(gpa));
  ui.click(2411).check([&] { EXPECT_EQ(ui.text(1101), "0.000"); }).click(Cancel);
  EXPECT_FALSE(GpaInfoDialog(gpa));
  EXPECT_EQ(gpa, (GpaCriterion{{.atLeast = 3.5}, 2, 2, GpaCriterion::Cumulative}));
  ui.type(1102, "2.5").click(OK);
  EXPECT_TRUE(GpaInfoDialog(gpa));
  EXPECT_EQ(gpa, (GpaCriterion{{.atLeast = 2.5}, 2, 2, GpaCriterion::Cumulative})) << "nothing was typed in To";

  DaysCountCriterion days;
  ui.type(1101, "1o").click(2404).answer("\"1o\"").type("1").click(2404).type(1103, "300");
  ui.check([&] { EXPECT_EQ(ui.text(2501), "unexcused tardy"); })
      .click(OK)
      .answer("from 1 to 255")
      .type("255")
      .click(OK);
  EXPECT_TRUE(DaysCountDialog(days, FieldId::TimesTardy));
  EXPECT_EQ(days, (DaysCountCriterion{.howMany = "1", .excused = PeriodAttendanceCriterion::Unexcused}));
}
}  // namespace
