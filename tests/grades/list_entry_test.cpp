#include "grades/list_entry/list_entry.h"

#include "graded_school.h"
#include "grades/comments/teacher_comments.h"
#include "support/fixed_clock.h"

namespace {
constexpr ItemId grid = 1301, gradeList = 2602, commentList = 2603, save = 1061;

class ListEntry : public GradedSchool {
 protected:
  ListEntry() { LoadStudentComments(); }
  static void open(int course = 0, TermType term = Term::Qtr1) {
    ListEntryWindow(term, [=](int c, int) { return course == 0 || c == course; });
  }
  // Up to A, a grade's number is also its row in the list.
  const int vang = enroll("Vang", 9, schedule({graded(English, 0, 2), graded(Art, 0), graded(English, B)}));
  const int adams = enroll("Adams", 9, schedule({graded(English, 0, 2), graded(Art, 0)}));
};

TEST_F(ListEntry, GoesDownOrThroughTheCheckedColumns) {
  ui.pick(2701, "ART - Per 3 - Sem 1").row(gradeList, A).row(gradeList, B).row(gradeList, C);
  ui.click(1002).click(1005).cell(grid, {0, 2}).row(gradeList, D).row(gradeList, F);
  ui.answer("The selected cell is for a comment.").row(commentList, 2);
  ui.key("Alt+G").type("B+").key("Return").click(OK).answer("Save changes?", "Yes");
  open();
  EXPECT_EQ(stored(adams).slots[1].first, (GradeSet{.subTerm = {A, D}, .comment = {0, 0, 2}}));
  EXPECT_EQ(stored(vang).slots[1].first, (GradeSet{.subTerm = {C, BPlus}}));
}

TEST_F(ListEntry, BeginsInTheChosenTerm) {
  ui.key("Alt+G").type("b").key("Return").click(save).click(OK);
  open(Art, Term::Qtr2);
  EXPECT_EQ(stored(adams).slots[1].first, (GradeSet{.subTerm = {0, B}}));
  ui.row(gradeList, C).click(save).click(OK);
  open(English, Term::Qtr4);
  EXPECT_EQ(stored(adams).slots[0].first, (GradeSet{.subTerm = {0, C}}));
  ui.pick(2701, "ENGLISH - Per 1 - Sem 2").row(gradeList, D).click(save).click(OK);
  open(English, Term::Qtr2);  // in which Adams had no English
  EXPECT_EQ(stored(vang).slots[2].first, (GradeSet{.subTerm = {B, D}, .term = B}));
}

TEST_F(ListEntry, NamesakesAreToldApart) {
  StudentSummaryRecord eve = MemoryList[adams];
  eve.MiddleName = "Eve";
  MemList_Put(adams, eve);
  ui.check([&] { EXPECT_THAT(ui.rows(grid).at(0), testing::HasSubstr(" Eve")); }).click(OK);
  open(Art);
}

TEST_F(ListEntry, GradesCanBeTypedWithoutAPause) {
  ui.key("Alt+G").atOnce(4).type("b").key("Return").type("a-").key("Return");
  ui.click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first.subTerm[0], B);
  EXPECT_EQ(stored(vang).slots[1].first.subTerm[0], AMinus);
}

TEST_F(ListEntry, WhateverLeavesTheCellTakesWhatStandsInIt) {
  ui.stream("b Tab a- Alt+S", UiScript::OneByOne).check([&] {
    EXPECT_EQ(stored(adams).slots[1].first.subTerm[0], B);
    EXPECT_EQ(stored(vang).slots[1].first.subTerm[0], AMinus);
  });
  ui.cell(grid, {0, 1}).stream("Alt+G c", UiScript::OneByOne).cell(grid, {1, 1});
  ui.stream("Alt+G aa Down", UiScript::OneByOne).answer("\"aa\" was not found");  // and nothing is chosen
  ui.stream("d Alt+D", UiScript::OneByOne).answer("Save changes?", "Yes");
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first.subTerm[0], C);
  EXPECT_EQ(stored(vang).slots[1].first.subTerm[0], D);
}

TEST_F(ListEntry, KeysThatOnlyLeadThroughTheClassChangeNothing) {
  ui.stream("Return b Return Alt+G Up a Esc Down Up", UiScript::OneByOne).cell(grid, {1, 1}).click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first, GradeSet{});
  EXPECT_EQ(stored(vang).slots[1].first, GradeSet{.subTerm = {B}});
}

TEST_F(ListEntry, WhatIsTypedIsForTheSelectedCell) {
  ui.pick(2701, "ART - Per 3 - Sem 1").stream("Down b Return", UiScript::OneByOne);
  ui.cell(grid, {0, 1}).stream("Alt+Q Alt+M c Return 5 Return", UiScript::OneByOne);
  ui.key("Alt+U").stream("Right Right Right Right 7 Return", UiScript::OneByOne).click(save).click(OK);
  open();
  EXPECT_EQ(stored(adams).slots[1].first, (GradeSet{.subTerm = {C}, .comment = {0, 0, 5}}));
  EXPECT_EQ(stored(vang).slots[1].first, (GradeSet{.subTerm = {B}, .comment = {0, 0, 7}}));
}

TEST_F(ListEntry, OneGradeTooManyDoesNotReplaceTheLast) {
  ui.stream("Alt+G b Return a Return c Return", UiScript::OneByOne).answer("\"c\" can't be used").click(save);
  ui.check([&] { EXPECT_EQ(stored(vang).slots[1].first.subTerm[0], A); });
  ui.cell(grid, {1, 1}).stream("Alt+G d Return", UiScript::OneByOne);  // corrected
  ui.stream("Alt+G Up Delete Return", UiScript::OneByOne);
  ui.click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first.subTerm[0], 0);
  EXPECT_EQ(stored(vang).slots[1].first.subTerm[0], D);
}

TEST_F(ListEntry, AClickOnTheCellJustTypedInLetsItBeTypedAnew) {
  ui.cell(grid, {0, 1}).stream("b", UiScript::OneByOne).cell(grid, {0, 1}).stream("a Return c", UiScript::OneByOne);
  ui.click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first.subTerm[0], A);
  EXPECT_EQ(stored(vang).slots[1].first.subTerm[0], C);
}

TEST_F(ListEntry, OneGradeMoreDoesNotReplaceTheFirstOfAGroup) {
  ui.cell(grid, {0, 1}).cell(grid, {1, 1}, "Shift").stream("b Return a Return", UiScript::OneByOne);
  ui.answer("\"a\" can't be used").click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first, GradeSet{.subTerm = {B}});
}

TEST_F(ListEntry, TheNextClassIsEnteredThroughTheSameColumns) {
  ui.click(1001).click(1002).pick(2701, "ART - Per 3 - Sem 1");
  ui.stream("b Return a Return c Return", UiScript::OneByOne).click(save).click(OK);
  open();
  EXPECT_EQ(stored(adams).slots[1].first, (GradeSet{.subTerm = {B, A}}));
  EXPECT_EQ(stored(vang).slots[1].first, GradeSet{.subTerm = {C}});
}

TEST_F(ListEntry, AGradeIsTypedInFull) {
  CurrentAdminInfo->StudentComments[2] = "A pleasure to have in class";
  ui.stream("Alt+G aa Return", UiScript::OneByOne).answer("\"aa\" was not found");  // no A+
  ui.stream("a Return", UiScript::OneByOne);
  ui.stream("Up Right Right Right Right a Return", UiScript::OneByOne).answer("\"a\" was not found");
  ui.click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first, GradeSet{.subTerm = {A}});
}

TEST_F(ListEntry, ADoubleClickIsOneGrade) {
  ui.doubleClick(gradeList, B).click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first, GradeSet{.subTerm = {B}});
  EXPECT_EQ(stored(vang).slots[1].first, GradeSet{});
}

TEST_F(ListEntry, PageKeysLeadThroughTheStudents) {
  ui.stream("Alt+G b PgDown a Home PgUp End Return", UiScript::OneByOne).click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first, GradeSet{.subTerm = {B}});
  EXPECT_EQ(stored(vang).slots[1].first, GradeSet{.subTerm = {A}});
}

TEST_F(ListEntry, AnArrowKeyEntersALetterWithoutAMinus) {
  ui.key("Alt+G").type("b").key("Down").type("a").key("Up").click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first.subTerm[0], B);
  EXPECT_EQ(stored(vang).slots[1].first.subTerm[0], A);
}

TEST_F(ListEntry, TheSecondSemesterShowsTheFirstToo) {
  ui.click(OK).pick(2701, "ENGLISH - Per 1 - Sem 2").cell(grid, {0, 4}).cell(grid, {1, 5}, "Shift").row(gradeList, A);
  ui.click(save).check([&] { EXPECT_FALSE(ui.enabled(save)); }).click(OK);
  ListEntryCommand();
  EXPECT_EQ(stored(vang).slots[2].first, (GradeSet{.subTerm = {B, B}, .term = A}));
  EXPECT_EQ(stored(vang).slots[0].first, GradeSet{.subTerm = {A}});
  EXPECT_EQ(stored(adams).slots[0].first, GradeSet{.subTerm = {A}});
}

TEST_F(ListEntry, AFailedSaveKeepsTheEditsAndEarlierSaves) {
  ui.row(gradeList, A).click(save).row(gradeList, B);
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("UPDATE"); }; });
  ui.click(save).answer("").check([&] {
    sqlFault = nullptr;
    EXPECT_TRUE(ui.enabled(save));
  });
  ui.click(OK).answer("Save changes?", "No");
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first.subTerm[0], A);
  EXPECT_EQ(stored(vang).slots[1].first.subTerm[0], 0);
}

TEST_F(ListEntry, AfterALostConnectionOnlyWhatWasEnteredIsWritten) {
  ui.row(gradeList, A).check([&] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    run("UPDATE " + SqlName(names::ScheduleGrades) + " SET RecordNum=9, Exam=4 WHERE Courses=3");
  });
  ui.click(save).click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[8].first, (GradeSet{.subTerm = {A}, .exam = D}));
}

TEST_F(ListEntry, AsksOnlyAboutGradesThatAnotherDeskHasChangedToo) {
  const auto otherDesk = [&](const char* change) {
    return [=, this] { run("UPDATE " + SqlName(names::ScheduleGrades) + " SET " + change + " WHERE Courses=3"); };
  };
  ui.row(gradeList, A).check(otherDesk("Exam=4")).click(save).check([&] { EXPECT_FALSE(ui.enabled(save)); });
  ui.row(gradeList, A).cell(grid, {0, 2}).row(gradeList, C).check(otherDesk("SubTermA_1=9")).click(save);
  ui.answer("changed some of these grades (Vang, Jo)", "No").check([&] {  // this column keeps theirs, and shows them
    EXPECT_EQ(stored(adams).slots[1].first, (GradeSet{.subTerm = {9, C}, .exam = 4}));
    EXPECT_THAT(ui.rows(grid).at(1), testing::HasSubstr("B-"));
    EXPECT_FALSE(ui.enabled(save));
  });
  ui.cell(grid, {1, 1}).row(gradeList, A).check(otherDesk("SubTermA_1=8")).click(save);
  ui.check(otherDesk("Exam=5"));  // the question locks nobody out, and its answer covers only what it named
  ui.answer("changed some of these grades", "Yes").answer("changed some of these grades", "Yes");
  ui.row(gradeList, B).check(otherDesk("Courses=4")).click(save).answer("have left the class").click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first, (GradeSet{.subTerm = {8, C}, .exam = 5}));
  EXPECT_EQ(stored(vang).slots[1].first, (GradeSet{.subTerm = {A}, .exam = 5}));
}

TEST_F(ListEntry, AClassIsShownAsOtherDesksHaveLeftIt) {
  const int baker = enroll("Baker", 9, schedule({graded(English, B)}));
  MemList_Put(baker, {});  // entered after this workstation read the students
  ui.pick(2701, "ENGLISH - Per 1 - Sem 2").check([&] {
    run(Fmt("UPDATE %s SET Courses=3 WHERE StuRefNum=%d", SqlName(names::ScheduleGrades).c_str(), 1000 + baker));
  });
  ui.pick(2701, "ART - Per 3 - Sem 1").row(gradeList, A).row(gradeList, C).check([&] {
    run("UPDATE " + SqlName(names::SysInfo_GradeValues) + " SET Name='NC' WHERE LineNumber=20");
    run("UPDATE " + SqlName(names::ScheduleGrades) + " SET SubTermA_1=20 WHERE StuRefNum=1001 AND Courses=3");
  });
  ui.click(save).check([&] { EXPECT_THAT(ui.rows(grid).at(2), testing::HasSubstr("Vang, Jo | NC")); }).click(OK);
  open();
  EXPECT_EQ(stored(baker).slots[0].first.subTerm[0], C);
}

TEST_F(ListEntry, AnotherTermOfTheClassTakesNoGradesThatWereTypedForThis) {
  ui.row(gradeList, A).pick(2701, "ART - Per 3 - Sem 1").row(gradeList, B).check([&] {
    run("UPDATE " + SqlName(names::CourseSections) + " SET TermCode=3 WHERE CourseNum=3");
  });
  ui.click(save).answer("grading scheme of these classes in the meantime:\n\nART").check([&] {
    EXPECT_TRUE(ui.enabled(save));
  });
  ui.click(OK).answer("Save changes?", "No");
  open();
  EXPECT_EQ(stored(vang).slots[2].first.subTerm[0], A);
  EXPECT_EQ(stored(adams).slots[1].first, GradeSet{});
}

TEST_F(ListEntry, WhoHasMovedToAnotherBuildingIsNotGradedInItsCourseOfThatNumber) {
  ui.row(gradeList, A).row(gradeList, B).check([&] {
    run("UPDATE " + SqlName(names::Students) + " SET DbBuildingNumber=12 WHERE LastName='Adams'");
  });
  ui.click(save).answer("have left the class in the meantime and were not graded:\n\nAdams, Jo").click(OK);
  open(Art);
  EXPECT_EQ(stored(adams).slots[1].first, GradeSet{});
  EXPECT_EQ(stored(vang).slots[1].first.subTerm[0], B);
}

TEST_F(ListEntry, SaysWhyNothingCanBeEntered) {
  constexpr ItemId from = 1101, to = 1102;
  ui.type(from, std::to_string(Algebra)).type(to, std::to_string(Algebra)).click(OK).answer("No students found");
  ui.type(from, std::to_string(Art)).click(OK).click(OK);  // closes the dialog, then the class
  ListEntryCommand();
  SessionPrivileges.Grades = 2;
  ui.row(gradeList, A).answer("read-only").click(OK);
  open(Art);
}
}  // namespace
