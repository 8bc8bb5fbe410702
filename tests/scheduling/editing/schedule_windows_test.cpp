#include "platform/dialogs.h"
#include "scheduling/course_data/course_window.h"
#include "scheduling/editing/school_fixture.h"
#include "scheduling/registration/add_courses_window.h"
#include "scheduling/registration/course_choice_dialog.h"
#include "scheduling/registration/course_picker.h"
#include "scheduling/registration/courses_to_add_window.h"
#include "scheduling/schedules/schedule_window.h"
#include "shell/shell.h"
#include "support/other_editor.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;
using ScheduleWindowTest = EditingFixture;
using RegistrationTest = EditingFixture;
constexpr ItemId midterms = 1001, showAll = 1001, save = 1062, done = 1063, add = 1065, find = 1101, grid = 2601,
                 list = 2601, readOnly = 2504;
constexpr int lock = 0, section = 1, course = 2, S1 = 6, S2 = 7, comment = 9;  // the terms that have classes

TEST_F(ScheduleWindowTest, GradesAreTypedDownAColumnAndTheFiguresFollow) {
  ui.cell(grid, {0, S2}).type("B").key("Return").answer("\"B\" can't be used here.");  // the class ends in Sem 1
  ui.cell(grid, {0, S1}).type("a").key("Return").type("Z").key("PgDown").answer("The grades are I, A, B.");
  ui.type("B").cell(grid, {1, comment}).type("7").type(1103, "2").type(1104, "5").check([&] {
    std::string figures;
    for (ItemId item = 2702; item <= 2710; ++item) Str_AppendTo(figures, " ", ui.text(item));
    EXPECT_EQ(figures, "2.500 1.500 1.500 5.000 3.333 1.500 3.500 10.000 2.857");
  });
  ui.click(midterms).cell(grid, {0, S1}).type("B").click(save);
  ui.cell(grid, {1, S1}).type("A").key("PgDown").answer("Save changes?", "No");
  ui.cell(grid, {0, S1}).type("A").click(done).answer("Save changes?", "Yes");  // still a midterm grade
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(baker)[0], (ScheduleSlot{algebra, 1, Term::Sem1, {}, {.term = A}}));
  EXPECT_THAT(slotsOf(adams),
              ElementsAre(ScheduleSlot{algebra, 1, LockedIntoSection, {.term = A}, {.exam = A, .term = B}},
                          ScheduleSlot{algebra, 2}, ScheduleSlot{art, 1, 0, {.term = B, .comment = {0, 0, 7}}}));
}

TEST_F(ScheduleWindowTest, WhoComesToEnterGradesBeginsInTheFirstAndGoesOnUnderTheSameHeading) {
  ui.key("Tab", 2).type("A").key("Return").click(done).answer("Save changes?", "Yes");
  EditGradesCommand();
  put(clark, {{art, 1}});
  ui.cell(grid, {2, S2}).type("B").cell(grid, {0, S1}).type("B").click(save);  // begins under the second
  ui.cell(grid, {0, S1}).type("A").click(save);                                // a correction: S2 stays the heading
  ui.key("PgDown").key("Tab", 2).type("A").click(save).key("PgDown").key("Tab", 2).type("A");
  ui.answer("no class with a grade under S2").check([] { EXPECT_EQ(DlgItem_WithFocus(), find); });
  ui.cell(grid, {0, S1}).type("B").click(save);
  ui.key("PgUp").key("Tab", 2).type("B").click(done).answer("Save changes?", "Yes");  // under the second again
  EditGradesCommand();
  EXPECT_EQ(slotsOf(adams).front().first.term, A);
  EXPECT_EQ(slotsOf(baker)[1].first.term, B);
  EXPECT_EQ(slotsOf(clark).front().first.term, B);

  Preferences.MarkingSystem = Preferences.GradingPeriod = 2;  // chosen in List Entry or for report cards
  ui.key("Tab", 2).type("A").click(done).answer("Save changes?", "Yes");
  EditGradesCommand();
  EXPECT_EQ(slotsOf(baker)[1].first.term, A);
  Preferences.MarkingSystem = Preferences.GradingPeriod = 1;
}

TEST_F(ScheduleWindowTest, GradesBeginUnderTheFirstHeadingThatTheFirstClassHas) {
  put(adams, {{algebra, 2}});
  ui.key("Tab", 2).type("A").click(done).answer("Save changes?", "Yes");
  EditGradesCommand();
  EXPECT_EQ(slotsOf(adams).front().first.term, A);
}

TEST_F(ScheduleWindowTest, TheSameStudentTypedAgainBeginsInTheFirstClass) {
  ui.cell(grid, {2, S1}).type(find, "101").key("Return").key("Tab", 2).type("A").click(done);
  ui.answer("Save changes?", "Yes");
  EditGradesCommand();
  EXPECT_EQ(slotsOf(adams).front().first.term, A);
  EXPECT_EQ(slotsOf(adams).back().first.term, 0);
}

TEST_F(ScheduleWindowTest, ReturnPassesOverTheFirstClassAsOverOthers) {
  ui.key("Tab", 2).key("Return").type("A").click(done).answer("Save changes?", "Yes");
  EditGradesCommand();
  EXPECT_EQ(slotsOf(adams).front().first.term, B);
  EXPECT_EQ(slotsOf(adams).back().first.term, A);
}

TEST_F(ScheduleWindowTest, SectionsLocksAndCoursesAreChanged) {
  ui.cell(grid, {0, section}).choose(3).cell(grid, {2, lock}).choose("Any Sem 2");
  ui.cell(grid, {3, course}).type("700").key("Return").answer("from 1 to 599");
  ui.type("599").key("Return").answer("No course has this number.").key("Esc");
  ui.click(add).check([&] { EXPECT_THAT(ui.rows(list), ElementsAre(HasSubstr("ALGEBRA"), HasSubstr("BAND"))); });
  ui.key("2").key("Return").answer("\"2\" was not found");  // BAND is number 30, in period 2
  ui.click(showAll).doubleClick(list, 1).answer("in this section of ALGEBRA I already").click(showAll);
  ui.doubleClick(list, 1).click(done).answer("Save changes?", "Yes");
  SchedGradesWin_Open();
  EXPECT_THAT(slotsOf(adams), ElementsAre(ScheduleSlot{algebra, 3, LockedIntoSection, {.term = B}, {.exam = A}},
                                          ScheduleSlot{algebra, 2, Term::Sem2}, ScheduleSlot{art, 1},
                                          ScheduleSlot{band, 2, Term::Sem2}));
}

TEST_F(ScheduleWindowTest, ASectionIsNamedByItsPeriodAlone) {
  allCourses[algebra].Sections[2].Period = 2;  // 2 is also the student count of section 1 and the term of section 2
  ASSERT_TRUE(WriteCourseData());
  ui.cell(grid, {0, section}).key("1").key("Return").answer("Several match \"1\"").key("Esc");
  ui.cell(grid, {0, section}).key("2").key("Return").click(done).answer("Save changes?", "Yes");
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(adams).front().section, 3);
}

TEST_F(ScheduleWindowTest, ACourseInAClearedLineHasNoGrades) {
  ui.cell(grid, {0, course})
      .type("0")
      .key("Return")
      .answer("Delete them", "Yes")
      .key("Up")
      .type("30")
      .click(done)
      .answer("Save changes?", "Yes");
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(adams).back(), ScheduleSlot{band});
}

TEST_F(ScheduleWindowTest, EachRightCoversItsOwnColumns) {
  SessionPrivileges.Schedules = 2;
  ui.cell(grid, {1, S1}).type("A").cell(grid, {1, section}).choose(1).answer("read-only");
  ui.cell(grid, {1, course}).type("3").answer("read-only").click(done).answer("Save changes?", "Yes");
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(adams).back(), (ScheduleSlot{art, 1, 0, {.term = A}}));

  SessionPrivileges.Schedules = 1;
  SessionPrivileges.Grades = 3;
  ui.check([&] {
    EXPECT_THAT(ui.rows(grid)[0], testing::EndsWith("ALGEBRA I |  | "));
    EXPECT_FALSE(ui.visible(2706));
  });
  ui.click(done);
  SchedGradesWin_Open();

  sqlFault = [](std::string_view text) { return text.find("AdminInfo") != text.npos; };
  ui.answer("").answer("Unable to refresh the admin info settings.");
  SchedGradesWin_Open();
  sqlFault = {};
}

TEST_F(ScheduleWindowTest, AScheduleThatAnotherUserHasIsOnlyShownAndAFailedSaveKeepsTheEdits) {
  OtherEditor editor(names::ScheduleGrades, adams);
  ui.check([&] { EXPECT_TRUE(ui.visible(readOnly)); });
  ui.cell(grid, {1, S1}).type("A").answer("has it open").check([&] { editor.leave(); });
  ui.cell(grid, {1, S1}).type("A");
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("UPDATE"); }; });
  ui.click(done).answer("Save changes?", "Yes").answer("").check([] { sqlFault = {}; });
  ui.check([] { TestDatabase_KillConnection(SqlDefaultConnection); }).click(save).click(done);
  SchedGradesWin_Open();
  EXPECT_THAT(slotsOf(adams), SizeIs(3));
  EXPECT_EQ(slotsOf(adams).back().first.term, A);
}

TEST_F(ScheduleWindowTest, WhoTypesKeepsNobodyFromEnteringGradesAndLosesNone) {
  other.setLockWait(e, 0);
  const auto grade = [&](int number) {
    EXPECT_TRUE(otherUser(Fmt("UPDATE `1718_ScheduleGrades` SET TermGrade=%d WHERE Courses=%d", number, art)));
  };
  ui.cell(grid, {0, S1}).type("A").check([&] {
    grade(A);
    EXPECT_TRUE(otherUser("UPDATE `1718_ScheduleGrades` SET SubCommentA_3=5 WHERE Courses=12 AND Sections=1"));
  });
  ui.click(save).click(done);
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(adams).back().first.term, A);
  ui.row(list, 2).check([&] { grade(B); }).click(OK);
  AddCoursesWindow();
  EXPECT_THAT(slotsOf(adams),
              ElementsAre(ScheduleSlot{algebra, 1, LockedIntoSection, {.term = A, .comment = {0, 0, 5}}, {.exam = A}},
                          ScheduleSlot{algebra, 2}, ScheduleSlot{art, 1, 0, {.term = B}}, ScheduleSlot{band}));
}

TEST_F(ScheduleWindowTest, WhoHasSavedACourseIsNoOtherDesk) {
  struct {
    int row;
    const char* course;
    std::vector<int> courses;  // afterwards
  } const cases[] = {{0, "0", {band}}, {2, "12", {algebra, art, band}}};
  for (const auto& c : cases) {
    put(adams, {{art, 1}, {band, 1}});
    ui.cell(grid, {c.row, course}).type(c.course).key("Return").click(save).cell(grid, {0, comment}).type("7");
    ui.click(save).click(done);
    SchedGradesWin_Open();
    std::vector<int> courses, comments;
    for (const ScheduleSlot& slot : slotsOf(adams)) {
      courses.push_back(slot.course);
      comments.push_back(slot.first.comment[2]);
    }
    EXPECT_EQ(courses, c.courses);
    EXPECT_THAT(comments, testing::Contains(7));
  }
}

TEST_F(ScheduleWindowTest, WhatOthersSaveMovesNoGradeToAnotherClass) {
  ui.cell(grid, {1, S1}).check([&] {
    EXPECT_TRUE(otherUser(Fmt("UPDATE `1718_ScheduleGrades` SET TermGrade=%d WHERE Courses=%d", A, algebra)));
  });
  ui.type("A").answer("Someone else has changed this schedule").type("A").key("Return").click(save).click(done);
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(adams).front().first.term, A);
  EXPECT_EQ(slotsOf(adams).back().first.term, A);

  constexpr ItemId current = 2602;
  ui.row(current, 2).check([&] {
    EXPECT_TRUE(otherUser("INSERT INTO `1718_ScheduleGrades` (StuRefNum,RecordNum,Courses) VALUES (7000001,40,2)"));
  });
  ui.key("Delete").answer("Someone else has changed this schedule").key("Delete").click(OK);
  AddCoursesWindow();
  EXPECT_THAT(slotsOf(adams), SizeIs(4));
}

TEST_F(ScheduleWindowTest, GradesTypedForOneTermAreNotStoredInAnother) {
  ui.cell(grid, {1, S1}).type("A").check([&] {
    otherUser("UPDATE " + SqlName(names::CourseSections) + Fmt(" SET TermCode=%d WHERE CourseNum=%d", Term::Sem2, art));
  });
  ui.click(save).answer("term or grading scheme of this class").click(done);
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(adams).back(), (ScheduleSlot{art, 1}));
}

TEST_F(ScheduleWindowTest, WhatAnotherUserHasAddedMeanwhileMovesNoCourseIntoAnother) {
  const auto othersAdd = [this](int course) {  // it comes before all others
    TestDatabase_KillConnection(SqlDefaultConnection);
    ASSERT_TRUE(otherUser(Fmt("INSERT INTO `1718_ScheduleGrades` (StuRefNum,RecordNum,Courses) VALUES (7000001,%d,%d)",
                              40 + course, course)));
  };
  ui.cell(grid, {3, course}).type("30").key("Return").check([&] { othersAdd(3); }).click(save);
  ui.cell(grid, {0, S1}).type("A").check([&] {
    othersAdd(2);
    ASSERT_TRUE(otherUser("UPDATE `1718_ScheduleGrades` SET TermGrade=1 WHERE Courses=12 AND Sections=1"));
    ASSERT_TRUE(otherUser("REPLACE INTO `1718_ScheduleGradesOther` (StuRefNum,Attempted) VALUES (7000001,9)"));
  });
  ui.cell(grid, {1, S1}).type("A").type(1104, "40").click(save);
  ui.answer("changed this schedule", "No").check([&] { EXPECT_EQ(ui.text(1104), "0.000"); });
  ui.click(done);
  SchedGradesWin_Open();
  EXPECT_THAT(slotsOf(adams),
              ElementsAre(ScheduleSlot{2}, ScheduleSlot{3},
                          ScheduleSlot{algebra, 1, LockedIntoSection, {.term = 1}, {.exam = A}},
                          ScheduleSlot{algebra, 2}, ScheduleSlot{art, 1, 0, {.term = A}}, ScheduleSlot{band}));
}

TEST_F(ScheduleWindowTest, ACourseThatTwoDesksAddIsOneWhateverItsSection) {
  ui.cell(grid, {3, course}).type("30").key("Return").check([this] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    ASSERT_TRUE(
        otherUser("INSERT INTO `1718_ScheduleGrades` (StuRefNum,RecordNum,Courses,Sections) VALUES "
                  "(7000001,50,30,1)"));
  });
  ui.click(save).answer("changed this schedule", "No").click(done);
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(adams).back(), (ScheduleSlot{band, 1}));
  EXPECT_THAT(slotsOf(adams), SizeIs(4));
}

TEST_F(ScheduleWindowTest, ASectionThatAnotherDeskHasChangedOrDeletedIsNotTaken) {
  for (const char* change : {"Period=9", "IsInUse=0"}) {
    ui.cell(grid, {0, section}).choose(3).check([=, this] {
      EXPECT_TRUE(otherUser(Fmt("UPDATE `005_1718_CourseSections` SET %s WHERE CourseNum=12 AND SectionID=3", change)));
    });
    ui.click(save).answer("Another user has deleted or changed the section");
    ui.click(done).answer("Save changes?", "No");
    SchedGradesWin_Open();
    EXPECT_EQ(slotsOf(adams)[0].section, 1) << change;
  }
}

TEST_F(ScheduleWindowTest, AStudentWhoHasMovedToAnotherBuildingGetsNoCoursesOfThisOne) {
  constexpr ItemId name = 2502;
  const auto move = [&](const char* name, int building = 12) {
    return [=, this] {
      EXPECT_TRUE(otherUser(Fmt("UPDATE `1718_Students` SET DbBuildingNumber=%d WHERE LastName='%s'", building, name)));
    };
  };
  ui.cell(grid, {1, S1}).check(move("Adams")).type("A").answer("Adams, Jo has moved to ").click(done);
  SchedGradesWin_Open();
  move("Adams", 5)();
  ASSERT_TRUE(RefreshMemoryList());
  EditStudentPosition = 0;
  ui.check(move("Baker")).key("PgDown").answer("Baker, Jo has moved to ");
  ui.key("PgDown").check([&] { EXPECT_THAT(ui.text(name), testing::Not(HasSubstr("Baker"))); }).click(done);
  SchedGradesWin_Open();
  EditStudentPosition = 0;
  ui.cell(grid, {1, S1}).type("A").check(move("Adams")).click(save).answer("Adams, Jo has moved to ");
  ui.click(done).answer("Save changes?", "No");
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(adams).back(), (ScheduleSlot{art, 1}));
}

TEST_F(ScheduleWindowTest, AStudentWhomAnotherDeskHasEnteredIsNotTakenForANamesake) {
  constexpr ItemId find = 1101, name = 2502;
  constexpr int editSchedules = 901;
  ASSERT_TRUE(
      otherUser("INSERT INTO `1718_Students` (QELRecordNumber,StudentID,StuRefNum,LastName,FirstName,Grade,"
                "DbBuildingNumber,IsInUse,IsMember) VALUES (9,109,7000009,'Bak','Jo',9,5,1,1)"));
  ui.type(find, "Bak").key("Return").check([&] { EXPECT_THAT(ui.text(name), HasSubstr("Bak, Jo")); }).click(done);
  DoMenuCommand(editSchedules);
}

TEST_F(RegistrationTest, ATickLandsInTheRowThatWasNamed) {
  const int before = allCourses[band].GradeLevelFlag;
  ui.stream("band Return Space", UiScript::OneByOne).click(OK).answer("Save changes?", "Yes");
  CoursesToAddWindow();
  EXPECT_EQ(allCourses[band].GradeLevelFlag, before ^ 1 << 12);
}

TEST_F(RegistrationTest, RequestsAreTickedAmongTheOfferedCoursesAndSavedOnLeaving) {
  constexpr ItemId revert = 1062, ninthGrade = 5;
  ui.cell(list, {art - 1, ninthGrade}).click(1062).click(OK).answer("Save changes?", "Yes");
  CoursesToAddWindow();
  put(clark, std::vector<ScheduleSlot>(60, {art}));
  ui.check([&] { EXPECT_THAT(ui.rows(list), ElementsAre("ALGEBRA I", "BAND")); });
  SessionPrivileges.Grades = 2;
  ui.row(list, 0)
      .answer("Only a user with Make Changes access to Grades")
      .check([] { SessionPrivileges.Grades = 1; })
      .row(list, 0)
      .answer("has grades", "Yes")
      .row(list, 0)  // it comes back as it was
      .click(OK);
  const auto before = slotsOf(adams);
  AddCoursesWindow();
  EXPECT_EQ(slotsOf(adams), before);
  ui.row(list, 0)
      .answer("has grades", "Yes")
      .row(list, 1)
      .key("PgDown")
      .row(list, 0)
      .click(revert)
      .key("PgDown")
      .row(list, 1)
      .answer("full");
  ui.click(OK);
  AddCoursesWindow();
  EXPECT_THAT(slotsOf(adams), ElementsAre(ScheduleSlot{art, 1}, ScheduleSlot{band}));
  EXPECT_THAT(slotsOf(baker), SizeIs(2));
}

TEST_F(RegistrationTest, ReturnAddsTheCourseThatWasNamed) {
  ui.key("Alt+A").type("band").key("Return").type("art").key("Return").click(OK);
  AddCoursesWindow();
  EXPECT_THAT(slotsOf(adams), ElementsAre(testing::_, testing::_, ScheduleSlot{art, 1}, ScheduleSlot{band}));
}

TEST_F(RegistrationTest, DeleteTakesOneSectionOff) {
  put(adams, {{art, 1}, {art, 2}});
  ui.key("Alt+C").key("Down", 2).key("Delete").click(OK);
  AddCoursesWindow();
  EXPECT_THAT(slotsOf(adams), ElementsAre(ScheduleSlot{art, 1}));
}

TEST_F(RegistrationTest, CoursesAreDroppedInThisBuildingUnlessSchedulesAreLocked) {
  otherUser("INSERT INTO " + SqlName(names::Lock_Schedule) + " (IsLocked) VALUES (0)");
  ui.click(OK)
      .answer("Please select a course")
      .row(list, algebra - 1)
      .click(OK)
      .answer("Drop ALGEBRA I for 2 students in", "No");
  ui.click(OK).answer("irreversible", "Yes").check([this] {  // a grade is entered before the question is answered
    ASSERT_TRUE(otherUser("UPDATE `1718_ScheduleGrades` SET TermGrade=2 WHERE StuRefNum=7000002 AND Courses=12"));
  });
  ui.answer("1 student has grades", "Yes").answer("2 students have grades", "Yes");
  DropCoursesCommand();
  EXPECT_THAT(slotsOf(adams), ElementsAre(ScheduleSlot{art, 1}));
  EXPECT_THAT(slotsOf(elsewhere), SizeIs(1));
  SqlSetLockValue_LockTables(e, 2, names::Lock_Schedule);
  ui.check([&] { EXPECT_FALSE(ui.enabled(OK)); }).click(Cancel);
  DropCoursesCommand();
}

TEST_F(RegistrationTest, AtTheDistrictNobodyIsChangedByCourseNumbersUnlessItHasNoBuildings) {
  BuildingSelectedFlags[0] = 1;
  for (const auto command : {SchedGradesWin_Open, AddCoursesWindow, DropCoursesCommand, EditCourseDataCommand})
    command();  // the script has no step: any window fails the test
  BuildingCount = 1;
  ui.click(OK);
  AddCoursesWindow();
}

TEST_F(RegistrationTest, CoursesOfAReportAreARangeOrSingleOnes) {
  ui.type(1101, "600").type(1102, "5").click(OK).answer("from 1 to 599").type("3").click(OK);
  EXPECT_THAT(*CourseChoiceDialog(""), ElementsAre(3, 4, 5));
  ui.click(2402).type("30").key("Return").type("12").key("Return").type("12").key("Return");
  ui.answer("in the list already").type("7").key("Return");
  ui.click(1062).click(OK);
  EXPECT_THAT(*CourseChoiceDialog(""), ElementsAre(12, 30));
  ui.type("7").key("Return").row(2601, 0).click(1062).click(OK).answer("from 1 to 599");
  ui.type("7").key("Return").type("12").click(OK);  // without Add
  EXPECT_THAT(*CourseChoiceDialog(""), ElementsAre(7, 12));
}
}  // namespace
