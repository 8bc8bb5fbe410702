#include "graded_school.h"
#include "grades/comments/comments_window.h"
#include "grades/comments/teacher_comments.h"
#include "grades/utilities/utility_commands.h"
#include "grades/vocabulary/grade_values.h"
#include "grades/vocabulary/grade_values_window.h"
#include "platform/edit_list.h"
#include "support/other_editor.h"

namespace {
using GradeUtilities = GradedSchool;
constexpr ItemId list = 2601, readOnly = 2702, cellField = CellEditorOf(list);

TEST_F(GradeUtilities, GradeValuesAreEditedInPlace) {
  const auto free = std::ranges::find(CurrentAdminInfo->GradeValues | std::views::drop(Incomplete), "",
                                      [](auto& value) { return Str_Trim(value.Name); });
  ui.type("WP").key("Tab").cell(list, {Incomplete - 1, 5}).answer("must not count in a GPA");
  ui.cell(list, {F - 1, 1}).type(cellField, "E").click(1061).answer("Do not change existing grade names", "No");
  ui.check([&] { EXPECT_EQ(ui.text(cellField), "F"); });
  ui.type(cellField, "E").key("Tab").answer("Change \"F\" anyway?", "Yes");
  ui.type(cellField, "0,5")
      .key("Tab")
      .answer("a number, such as")
      .type(cellField, "0")
      .key("Tab")
      .type(cellField, ".25")
      .cell(list, {F - 1, 6});
  ui.cell(list, {D - 1, 1}).type(cellField, "A").key("Tab").answer("Grade 13 has this name already");
  ui.type(cellField, "DD").click(OK).answer("Save changes?", "Yes");
  EditGradeValuesWindow();
  ASSERT_TRUE(ReadGradeNames());
  EXPECT_EQ(GradeValueOf(F), (GradeValueRow{"E ", 0, true, true, 0.25, 0}));
  EXPECT_EQ(GradeValueOf(D).Name, "DD");
  EXPECT_EQ(free->Name, "WP");
  EXPECT_FALSE(GradeValueOf(Incomplete).IsInGPA);
}

TEST_F(GradeUtilities, ARefusedValueLosesNothing) {
  const GradeValueTable before = CurrentAdminInfo->GradeValues;
  ui.cell(list, {A - 1, 2}).type(cellField, "1000").click(1061).answer("");
  ui.check([&] { EXPECT_TRUE(ui.enabled(1061)); }).click(OK).answer("Save changes?", "No");
  EditGradeValuesWindow();
  EXPECT_EQ(CurrentAdminInfo->GradeValues, before);
  CurrentAdminInfo->GradeValues = {};
  ASSERT_TRUE(ReadGradeNames());
  EXPECT_EQ(CurrentAdminInfo->GradeValues, before);
}

TEST_F(GradeUtilities, SavedCommentsAreStoredAtOnce) {
  Connection other;
  TestDatabase_Open(other);
  const std::string third = "SELECT Comment FROM " + SqlName(names::SysInfo_Comments) + " WHERE CommentNumber=3";
  ui.key("Up").key("Return").type(std::string(32, 'x')).row(list, 0).click(1062).check([&] {
    std::string text;
    other.rows(errors, third, {}, [&](std::span<const Value> row) { text = row[0].s; });
    EXPECT_EQ(text, std::string(32, 'x'));
  });
  ui.type(1101, "Slip").click(1062).answer("Do not change existing comments", "No").check([&] {
    EXPECT_FALSE(ui.text(1101) != "Excellent work" || ui.enabled(1062));
  });
  ui.type(1101, "Not saved").system("print", "all").click(1061).answer("Do not change existing comments", "Yes");
  ui.click(OK).answer("Save changes?", "No");
  EditCommentsWindow();
  EXPECT_EQ(page(0)[2], "1 | Not saved");
  EXPECT_EQ(TeacherCommentText(1), "Excellent work");

  OtherEditor editor(names::SysInfo_Comments);
  ui.type("x").answer("localhost has it open").check([&] {
    EXPECT_THAT(ui.rows(readOnly), testing::ElementsAre("READ-ONLY | localhost has the comments open."));
    editor.change("Comment='Theirs' WHERE CommentNumber=2");
    editor.leave();
  });
  ui.type("x").answer("Someone else has changed the comments").check([&] {
    EXPECT_THAT(ui.rows(readOnly), testing::ElementsAre());
  });
  ui.type("Mine").click(OK).answer("Save changes?", "Yes");  // gets the next free number: 2 and 3 are taken
  EditCommentsWindow();
  EXPECT_EQ(TeacherCommentText(2) + TeacherCommentText(4), "TheirsMine");
}

TEST_F(GradeUtilities, ACommentOfAnotherDeskStaysThoughItCameWhileTheUserWasAsked) {
  const auto theirs = [&](int number) {
    return [=, this] {
      TestDatabase_KillConnection(SqlDefaultConnection);
      Connection other;
      TestDatabase_Open(other);
      other.run(errors, Fmt("UPDATE %s SET Comment='Theirs' WHERE CommentNumber=%d",
                            SqlName(names::SysInfo_Comments).c_str(), number));
    };
  };
  ui.row(list, 0).type(1101, "Mine").check(theirs(1)).click(1062);
  ui.answer("Do not change existing comments", "Yes").check(theirs(2));
  for (int n = 0; n < 2; ++n) ui.answer("Replace those changes with yours?", "Yes");  // once for each of their saves
  ui.click(OK);
  EditCommentsWindow();
  EXPECT_EQ(TeacherCommentText(1) + TeacherCommentText(2), "MineTheirs");
}

TEST_F(GradeUtilities, OneCommentTooManyDoesNotReplaceTheLast) {
  const ItemId text = 1101;
  ui.row(list, 97).key("Alt+C").stream("Next Return Last Return More Return", UiScript::OneByOne).answer("\"More\"");
  ui.check([&] { EXPECT_EQ(ui.text(text), "Last"); }).key("Alt+C").stream("Best Return", UiScript::OneByOne);
  ui.click(OK).answer("Save changes?", "Yes");
  EditCommentsWindow();
  EXPECT_EQ(TeacherCommentText(98) + TeacherCommentText(99), "NextBest");
}

TEST_F(GradeUtilities, DeletingClearsOneSetOfTheOpenBuilding) {
  const GradeSet full{{A, A, A, A}, A, A, A, {1, 2, 1, 2}};
  const StuSchedGradesRec before = schedule({{}, {Art, 1, 0, full, full}}, 5, 20);
  const int here = enroll("Here", 9, before);
  const int elsewhere = enroll("Elsewhere", 9, before, [](StudentsRow& s) { s.DbBuildingNumber = 12; });
  enroll("Ungraded", 9, schedule({{}, {Art}}));
  BuildingNameText = "Pine Lake High School";
  DistrictNameText = "Pine Lake";
  ui.answer("Delete Comments for 1 student in Pine Lake High School?", "No");
  DeleteComments();
  EXPECT_EQ(stored(here), before);
  BuildingSelectedFlags[0] = 1;
  ui.answer("Delete Comments for 3 students in Pine Lake (all buildings)?", "No");
  DeleteComments();
  BuildingSelectedFlags[0] = 0;

  StuSchedGradesRec after = before;
  after.slots[1].midterm = {.subTerm = {0, 0, 0, A}};
  ui.answer("Delete Midterm Grades and Comments for 1 student", "Yes");
  DeleteMidtermGradesAndComments();
  EXPECT_EQ(stored(here), after);

  after.slots[1].first.comment = {};
  ui.check([&] { run("UPDATE " + SqlName(names::ScheduleGrades) + " SET SubCommentA_3=1 WHERE StuRefNum=1003"); });
  ui.answer("Delete Comments for 1 student", "Yes").answer("Delete Comments for 2 students", "Yes");
  DeleteComments();
  EXPECT_EQ(stored(here), after);
  EXPECT_EQ(stored(elsewhere), before);

  SessionPrivileges.Grades = 2;
  ui.answer("read-only");
  DeleteComments();
}
}  // namespace
