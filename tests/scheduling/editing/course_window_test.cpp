#include "scheduling/course_data/course_window.h"

#include "scheduling/course_draft.h"
#include "scheduling/editing/school_fixture.h"
#include "scheduling/registration/courses_to_add_window.h"
#include "scheduling/schedule_changes.h"
#include "support/other_editor.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;
using CourseWindowTest = EditingFixture;
constexpr ItemId done = 1, save = 1061, add = 1063, remove = 1064, name = 1101, find = 1106, tabs = 2301, number = 2501,
                 sections = 2602, constraints = 2603, termType = 2705;
constexpr int capacityColumn = 14;

TEST_F(CourseWindowTest, ANewCourseIsMadeWithItsSchemeAndSection) {
  ui.type(find, "599").key("Return").click(add).answer("select a Term Type");
  ui.type(1104, "Science Lab")
      .type(1102, "0,5")
      .key("Tab")
      .answer("Enter a weight")
      .type(1102, "0.5")
      .pick(termType, "Quarters")
      .click(1001);
  ui.click(1062).click(OK).answer("valid grading scheme").row(2601, 1).click(OK);
  ui.click(add).key("Space").choose("Qtr3").key("Tab").key("Space").choose("4").key("Tab").key("Space");
  ui.pick(termType, "Semesters").answer("delete any existing sections");
  ui.type(1117, "40").click(name).answer("from 0.000 to 32.767").type(1117, "3.0005").tab(tabs, 5);
  ui.type(1136, "17").click(1033).answer("1 and 16");
  ui.click(1065).type(2701, "One").key("Return").type("Two").click(OK);
  ui.click(save).answer("left empty for Course 599").check([&] { EXPECT_FALSE(ui.enabled(save)); });
  ui.click(done);
  EditCourseDataCommand();
  const NewCoursesStruct course = storedCourse(599);
  EXPECT_EQ(course.StoredName, "Course # 599");
  EXPECT_EQ(course.CourseComment, "One\rTwo");
  EXPECT_EQ(
      std::tuple(course.Weight, course.GpaVal, course.IsTermGrade, course.CollegeCreditEarned, course.SequenceNumber),
      std::tuple(0.5F, 1, true, 3001, 1));
  const CourseSectionRec& s = course.Sections[0];
  EXPECT_EQ(std::tuple(s.TermCode, s.Period, s.DaysMet, s.EligibleTerms, s.EligiblePeriods),
            std::tuple(Term::Qtr3, 4, 0b11110, 0b1111, 1 << 4));
  EXPECT_EQ(storedCourse(algebra).StoredName, "ALGEBRA I#2");
}

TEST_F(CourseWindowTest, ASectionStaysInItsRowWhileItIsMade) {
  ui.type(find, "12").key("Return").click(add).key("Space").choose("Sem2").cell(sections, {0, 2}).choose("4");
  ui.click(save).click(done);
  EditCourseDataCommand();
  const auto made = storedCourse(algebra).Sections;
  EXPECT_EQ(std::tuple(made[3].TermCode, made[3].Period, made[0].Period), std::tuple(Term::Sem2, 4, 1));
}

TEST_F(CourseWindowTest, ARefusedCellStaysOpenAndNoDropsEveryCourseThatWasChanged) {
  ui.type(find, "alg").key("Return").tab(tabs, 2).cell(constraints, {0, capacityColumn}).type("256");
  ui.tab(tabs, 1).answer("capacity limit").type("30").key("Alt+F").key("PgDown").check([&] {
    EXPECT_EQ(ui.text(number), "13");
    EXPECT_EQ(allCourses[algebra].Sections[0].Capacity, 30);
  });
  ui.type(name, "LATIN").type(find, "lat").key("Return").check([&] { EXPECT_EQ(ui.text(number), "13"); });
  ui.click(done).answer("Save changes?", "No");
  EditCourseDataCommand();
  EXPECT_EQ(allCourses[algebra].Sections[0].Capacity, 2);
  EXPECT_EQ(storedCourse(13).StoredName, "");
}

TEST_F(CourseWindowTest, APageKeyLeadsToTheSameCellOfTheNextCourse) {
  addCourse(13, "LATIN", Term::Qtr1, {{Term::Qtr1, 1}, {Term::Qtr2, 1}});
  addCourse(14, "CHESS", Term::Sem1, {{Term::Sem1, 1}});
  ASSERT_TRUE(WriteCourseData());
  ui.type(find, "12").key("Return").tab(tabs, 2).cell(constraints, {1, capacityColumn}).type("30");
  ui.key("PgDown").type("31").key("PgDown").check([&] { EXPECT_EQ(DlgItem_WithFocus(), find); });
  ui.click(done).answer("Save changes?", "Yes");
  EditCourseDataCommand();
  EXPECT_EQ(storedCourse(algebra).Sections[2].Capacity, 30);  // the rows are sorted by period
  EXPECT_EQ(storedCourse(13).Sections[1].Capacity, 31);
}

TEST_F(CourseWindowTest, AMistypedNumberOfAFreeCourseIsNamedWhenSomethingIsStoredThere) {
  ui.type(find, "112").key("Return").type(1102, "2").click(save).answer("Course 112 has no name.").click(done);
  EditCourseDataCommand();
  EXPECT_EQ(storedCourse(112).Weight, 2);
}

TEST_F(CourseWindowTest, DeletingASectionTakesOutItsStudentsAlone) {
  ui.type(find, "12").key("Return").check([&] { EXPECT_THAT(ui.rows(sections)[0], HasSubstr("2/2")); });
  ui.check([&] {
    otherUser("INSERT INTO `1718_ScheduleGrades` (StuRefNum,RecordNum,Courses,Sections) VALUES (7000003,1,12,1)");
  });
  ui.cell(sections, {0, 0}).cell(sections, {2, 0}, "Ctrl").click(remove);
  ui.answer("currently 3 students", "Yes").answer("currently 2 students", "No");
  ui.click(done).answer("Save changes?", "Yes");
  EditCourseDataCommand();
  EXPECT_FALSE(storedCourse(algebra).Sections[0].IsInUse);
  EXPECT_THAT(ListSectionsInUseSorted(algebra), ElementsAre(3, 2));
  EXPECT_THAT(slotsOf(adams), ElementsAre(ScheduleSlot{algebra, 0, 0, {.term = B}, {.exam = A}},
                                          ScheduleSlot{algebra, 2}, ScheduleSlot{art, 1}));
  EXPECT_EQ(slotsOf(baker)[0], (ScheduleSlot{algebra, 0, Term::Sem1}));
  EXPECT_THAT(slotsOf(clark), ElementsAre(ScheduleSlot{algebra}));
  EXPECT_EQ(slotsOf(elsewhere)[0].section, 1);
}

TEST_F(CourseWindowTest, TheNextDeleteTakesTheRowBelowAndAfterANoTheSame) {
  addCourse(art, "ART", Term::Sem1, {{Term::Sem1, 2}, {Term::Sem2, 3}, {Term::Sem2, 4}});
  ASSERT_TRUE(WriteCourseData());
  put(clark, {{art, 2}});
  put(baker, {{art, 3}});
  ui.type(find, "20").key("Return").cell(sections, {1, 0}).click(remove).answer("(Sem 2, period 3)", "No");
  ui.click(remove).answer("(Sem 2, period 3)", "Yes").click(remove).answer("(Sem 2, period 4)", "Yes");
  ui.click(remove).answer("(Sem 1, period 2)", "No").click(done).answer("Save changes?", "Yes");
  EditCourseDataCommand();
  EXPECT_THAT(ListSectionsInUseSorted(art), ElementsAre(1));
}

TEST_F(CourseWindowTest, WhoIsPlacedInASectionUntilItsDeletionIsSavedStaysIfTheUserWantsIt) {
  ui.type(find, "20").key("Return").cell(sections, {0, 0}).click(remove).answer("currently 1 students", "Yes");
  ui.check([&] { put(clark, {{art, 1}}); }).click(save);
  ui.answer("Someone else has placed students in a section of ART", "No").check([&] {
    EXPECT_THAT(ui.rows(sections), ElementsAre(HasSubstr("| 2/")));
    EXPECT_TRUE(storedCourse(art).Sections[0].IsInUse);
  });
  ui.cell(sections, {0, 0})
      .click(remove)
      .answer("currently 2 students", "Yes")
      .click(done)
      .answer("Save changes?", "Yes");
  EditCourseDataCommand();
  EXPECT_FALSE(storedCourse(art).Sections[0].IsInUse);
  EXPECT_EQ(slotsOf(clark)[0].section, 0);
}

TEST_F(CourseWindowTest, StudentsKeepASectionThatAnotherDesksCourseStillHas) {
  ui.type(find, "12").key("Return").cell(sections, {0, 0}).click(remove).answer("currently 2 students", "Yes");
  ui.check([&] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    otherUser("UPDATE `005_1718_Courses` SET CourseName='ALGEBRA' WHERE CourseNum=12");
  });
  ui.click(save).answer("the courses", "No");
  ui.check([&] { EXPECT_THAT(ui.rows(sections)[0], HasSubstr("2/2")); }).click(done);
  EditCourseDataCommand();
  EXPECT_EQ(slotsOf(adams)[0].section, 1);
}

TEST_F(CourseWindowTest, ANewSectionDoesNotInheritTheStudentsOfADeletedOne) {
  put(clark, {{art, 2, LockedIntoSection, {.term = B}}});
  ui.type(find, "20").key("Return").click(add).answer("1 student(s)", "No").click(done).answer("Save changes?", "Yes");
  EditCourseDataCommand();
  EXPECT_TRUE(storedCourse(art).Sections[1].IsInUse);
  EXPECT_THAT(slotsOf(clark), ElementsAre(ScheduleSlot{art, 0, 0, {.term = B}}));
}

TEST_F(CourseWindowTest, CoursesThatAnotherUserHasAreShownAndFreeOnceHeHasFinished) {
  constexpr ItemId readOnly = 2531;
  OtherEditor editor(names::Courses);
  ui.type(find, "20").key("Return").click(1002).answer("has it open").click(add).answer("has it open").check([&] {
    EXPECT_THAT(ui.rows(readOnly), ElementsAre(HasSubstr(" has the courses open")));
    editor.change("CourseName='CRAFTS' WHERE CourseNum=20");
    editor.leave();
  });
  ui.type(name, "X").answer("Someone else has changed the courses").check([&] {
    EXPECT_EQ(ui.text(name), "CRAFTS");
    EXPECT_EQ(DlgItem_WithFocus(), name);
  });
  ui.type(1102, "0.5").click(done).answer("Save changes?", "Yes");
  EditCourseDataCommand();
  EXPECT_EQ(storedCourse(art).Weight, 0.5F);
}

TEST_F(CourseWindowTest, WhatTwoDesksHaveChangedInDifferentCoursesIsStored) {
  constexpr ItemId ninthGrade = 5;
  const auto theirs = [&](const char* name) {
    return [=, this] {
      EXPECT_TRUE(otherUser(Fmt("UPDATE `005_1718_Courses` SET CourseName='%s' WHERE CourseNum=30", name)));
    };
  };
  other.setLockWait(e, 0);
  ui.type(find, "20").key("Return").type(1102, "0.5").check(theirs("CHOIR")).click(save).click(done);
  EditCourseDataCommand();
  EXPECT_EQ(storedCourse(art).Weight, 0.5F);
  EXPECT_EQ(storedCourse(band).StoredName, "CHOIR");
  ui.cell(2601, {art - 1, ninthGrade}).check(theirs("BAND")).click(OK).answer("Save changes?", "Yes");
  CoursesToAddWindow();
  EXPECT_EQ(storedCourse(art).GradeLevelFlag, 0);
  EXPECT_EQ(storedCourse(band).StoredName, "BAND");
}

TEST_F(CourseWindowTest, ClassesKeepTheDaysThatAnotherDeskHasAddedToTheCycle) {
  otherUser("INSERT INTO `005_1718_SysInfo_DaysCycle` VALUES (6,'')");
  otherUser("UPDATE `005_1718_CourseSections` SET DaysMet=63");
  ui.type(find, "20").key("Return").type(1102, "0.5").click(save).click(done);
  EditCourseDataCommand();
  EXPECT_EQ(storedCourse(art).Sections[0].DaysMet, 63);
}

TEST_F(CourseWindowTest, AUserWhoMayOnlyReadChangesNothingInAnyState) {
  SessionPrivileges.Schedules = 2;
  for (const int state : ServedStates) {
    StateSelector = state;
    ui.type(find, "12")
        .key("Return")
        .click(1002)
        .answer("read-only")
        .cell(sections, {0, 3})
        .answer("read-only")
        .click(remove)
        .answer("read-only");
    ui.click(add).answer("read-only");
    for (int tab = 2; tab <= 5; ++tab) ui.tab(tabs, tab);
    ui.click(done);
    EditCourseDataCommand();
  }
}

TEST_F(CourseWindowTest, ASaveThatFailsKeepsTheStoredSectionsAndTheEdits) {
  scheduling::CourseDraft table(scheduling::CourseTable());
  ASSERT_TRUE(table.open());
  table.now[art].Sections[0].Capacity = 9;
  sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); };
  ui.answer("");
  EXPECT_FALSE(table.save());
  sqlFault = {};
  int kept = 0;
  other.rows(e, "SELECT 1 FROM `005_1718_CourseSections` WHERE Capacity=2", {}, [&](auto) { ++kept; });
  EXPECT_EQ(kept, 6);
  ASSERT_TRUE(table.save());
  EXPECT_EQ(storedCourse(art).Sections[0].Capacity, 9);
}

TEST_F(CourseWindowTest, StudentsLeaveASectionAllOrNone) {
  sqlFault = [updates = 0](std::string_view text) mutable { return text.starts_with("UPDATE") && ++updates == 2; };
  const auto remove = [&] {
    const AllOrNothing saving;
    return RemoveSectionFromSchedules(algebra, 1);
  };
  ui.answer("An error occurred removing students");
  EXPECT_FALSE(remove());
  sqlFault = {};
  EXPECT_EQ(slotsOf(adams)[0].sectionLock, LockedIntoSection);

  const NoLockWait refusedAtOnce;
  const AllOrNothing command(other);
  ASSERT_EQ(other.holdPlace(e, names::ScheduleGrades), 0);
  ASSERT_TRUE(otherUser("SELECT 1 FROM `1718_ScheduleGrades` FOR UPDATE"));
  ui.answer("localhost is changing the schedules of all students.");
  EXPECT_FALSE(remove());
}
}  // namespace
