#include "scheduling/scheduler/schedule_commands.h"

#include "platform/alerts.h"
#include "scheduling/engine/schedule_runs.h"
#include "scheduling/engine/scheduling_school.h"
#include "scheduling/registration/course_picker.h"
#include "scheduling/registration/move_students.h"
#include "scheduling/scheduler/locking_options.h"

namespace {
using namespace scheduling;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;
using Slots = std::vector<ScheduleSlot>;
constexpr ItemId fromGrade = 1101, toGrade = 1102, semester2 = 2402, samePeriod = 1001, list = 2601;

class Scheduler : public SchedulingSchool {
 protected:
  SchedulingResult scheduleOne(int student, TimeFrame frame = EntireYear, RunRules rules = {}) {
    LockedSchedules schedules(student);
    const std::optional<StudentRun> students = schedules.read();
    return ScheduleAStudent({schedules, *students, prerequisites, frame, rules, 1}, student);
  }
  void scheduleStudents() {
    dropTables("%\\_180206\\_%");
    ScheduleStudentsCommand();
  }
  PrerequisiteSet prerequisites;
};

TEST_F(Scheduler, RequestsGetSectionsAndGradesStayWithTheirCourseAndTerm) {
  offer(drama, "DRAMA", Term::Sem1, {{Term::Sem1, 2}, {Term::Sem2, 3}});
  offer(french, "FRENCH", Term::Year, {{Term::Sem1, 5}, {Term::Sem2, 4}, {Term::Sem2, 5}});
  offer(60, "HEALTH", Term::Sem1, {{Term::Sem1, 1}});
  offer(70, "TYPING", Term::Tri1, {{Term::Tri2, 2}, {Term::Tri3, 7}});
  const GradeSet a{.term = A}, b{.term = B};
  const struct {
    const char* what;
    TimeFrame frame;
    Slots before, after;
  } cases[] = {
      {"each half keeps its own", EntireYear, {{band, 2, 0, b}, {band, 1, 0, a}}, {{band, 1, 0, a}, {band, 2, 0, b}}},
      {"a year course is split", EntireYear, {{french}}, {{french, 1}, {french, 3}}},
      {"moved to another term", EntireYear, {{art}, {drama, 1, 0, a}}, {{art, 1}, {drama, 2}}},
      {"but not for balance", EntireYear, {{drama, 1, 0, a}, {60}}, {{drama, 1, 0, a}, {60, 1}}},
      {"dropped with their grades",
       EntireYear,
       {{art, 1, 0, b}, {band, 1, 0, a}, {band, 2}},
       {{art, 0, Term::Sem1, b}, {band, 0, Term::Sem1, a}, {band, 2}}},
      {"one half locked", EntireYear, {{band, 1, Term::Sem1, a}, {band}}, {{band, 1, Term::Sem1, a}, {band, 2}}},
      {"the other half", EntireYear, {{band, 1, 0, a}, {band, 2, 'c'}}, {{band, 1, 0, a}, {band, 2, 'c'}}},
      {"which come back", EntireYear, {{band, 0, 0, a}, {band, 0, 0, b}}, {{band, 1, 0, a}, {band, 2, 0, b}}},
      {"or wait", Semester2Only, {{band, 0, 0, a}, {band, 0, 0, b}}, {{band, 0, 0, a}, {band, 2, 0, b}}},
      {"locks stay",
       EntireYear,
       {{algebra, 3, 'c'}, {drama, 0, Term::Sem2}},
       {{algebra, 3, 'c'}, {drama, 2, Term::Sem2}}},
      {"the kept half's period", Semester2Only, {{french, 1, 0, a}, {french}}, {{french, 1, 0, a}, {french, 3}}},
      {"a lock to the past is left", Semester2Only, {{drama, 0, Term::Sem1}, {70}}, {{drama, 0, Term::Sem1}, {70, 2}}},
      {"not over a class that goes on", Trimesters2And3, {{art, 1}, {70}}, {{art, 1}, {70, 2}}},
      {"no sections, no number", EntireYear, {{99, 4}, {700}, {60}}, {{60, 1}, {99, 4}, {700}}}};
  put(adams, {});
  put(baker, {});
  for (const auto& [what, frame, before, after] : cases) {
    put(clark, before);
    EXPECT_TRUE(scheduleOne(clark, frame, {.samePeriod = true}).isComplete);
    EXPECT_EQ(slotsOf(clark), after) << what;
  }
}

TEST_F(Scheduler, NoMoreCoursesLeaveTheirGradesThanMustAndTheReportNamesThem) {
  offer(drama, "DRAMA", Term::Sem1, {{Term::Sem1, 2}, {Term::Sem2, 3}});
  offer(french, "FRENCH", Term::Sem1, {{Term::Sem1, 5}, {Term::Sem2, 5}});
  offer(60, "HEALTH", Term::Sem1, {{Term::Sem1, 6}});
  const GradeSet a{.term = A};
  put(adams, {});
  put(baker, {});
  const Slots before{{art}, {drama, 1, 0, a}, {french, 1, 0, a}, {60}};  // balancing would move French too
  put(clark, before);
  SessionPrivileges.Grades = 2;
  ui.type(1101, "cla").click(OK).answer("already has grades", "Yes").check([&] {
    EXPECT_THAT(ui.rows(list),
                ElementsAre(testing::EndsWith("| Left as before: you may not remove grades (#40 DRAMA)")));
  });
  ui.click(OK);
  ScheduleAStudentCommand();
  EXPECT_EQ(slotsOf(clark), before);
  SessionPrivileges.Grades = 1;
  ui.type(1101, "cla").click(OK).answer("already has grades", "Yes").check([&] {
    EXPECT_THAT(ui.rows(list), ElementsAre(testing::EndsWith("| Grades Removed (#40 DRAMA)")));
  });
  ui.click(OK);
  ScheduleAStudentCommand();
  EXPECT_EQ(slotsOf(clark), (Slots{{art, 1}, {drama, 2}, {french, 1, 0, a}, {60, 1}}));
}

TEST_F(Scheduler, AScheduleWithoutRoomForThePartsStaysAsItWas) {
  Slots crowded(59, {99});
  crowded.insert(crowded.begin(), {band});
  put(clark, crowded);
  EXPECT_TRUE(scheduleOne(clark).issues.at(0).overloaded);
  EXPECT_EQ(slotsOf(clark), crowded);
}

TEST_F(Scheduler, PrerequisitesOfThisYearComeInAnEarlierTerm) {
  offer(drama, "DRAMA", Term::Sem1, {{Term::Sem1, 5}, {Term::Sem2, 5}});
  prerequisites = {{drama, 1, {{art, 2018}}}, {art, 1, {{drama, 2017}}}};
  put(clark, {{art}, {drama}});
  EXPECT_THAT(scheduleOne(clark).issues, SizeIs(0));
  EXPECT_EQ(slotsOf(clark), (Slots{{art, 1}, {drama, 2}}));
  prerequisites = {{art, 1, {{drama, 2018}}}};
  EXPECT_EQ(scheduleOne(clark).issues.at(0).prerequisiteCourse, art);
  EXPECT_EQ(slotsOf(clark), (Slots{{art}, {drama}}));

  offer(60, "HEALTH", Term::Sem1, {{Term::Sem2, 6}});
  offer(70, "TYPING", Term::Sem1, {{Term::Sem2, 6}});
  prerequisites = {{drama, 1, {{60, 2018}}}};
  const Slots lockedIntoOnePeriod{{drama}, {60, 1, 'c'}, {70, 1, 'c'}};
  put(clark, lockedIntoOnePeriod);
  scheduleOne(clark);
  EXPECT_EQ(slotsOf(clark), lockedIntoOnePeriod);
}

TEST_F(Scheduler, ASecondRunFindsTheSeatsOfTheFirstTakenAndTellsWhoIsLeft) {
  for (const int student : {adams, baker, clark}) put(student, {{art}});
  moveTo(adams, 12);
  moveTo(baker, 12);
  ui.check([&] { EXPECT_TRUE(schedulesAreFree()); })
      .type(fromGrade, "13")
      .click(OK)
      .answer("from 0 to 12")
      .type("12")
      .click(OK)
      .answer("The students are scheduled");
  scheduleStudents();
  ui.type(toGrade, "11").click(OK).check([&] {
    EXPECT_THAT(ui.rows(list), ElementsAre("Clark, Jo  - #103 - Gr 9 | Over Capacity (#20 ART)"));
    EXPECT_THAT(ui.text(2501), HasSubstr("within 1 minute."));
    EXPECT_TRUE(schedulesAreFree());
  });
  ui.system("print", "all").click(1061).click(OK);
  scheduleStudents();
  EXPECT_THAT(ui.printed.at(0).back(), HasSubstr("Over Capacity (#20 ART)"));
  EXPECT_EQ(slotsOf(baker), (Slots{{art, 1}}));
  EXPECT_EQ(slotsOf(clark), (Slots{{art}}));
  offer(drama, "DRAMA", Term::Sem1, {{Term::Sem2, 5}});
  put(clark, {{algebra, 3, 'c'}, {art}, {drama}});  // a locked section stays
  ui.type(toGrade, "11").click(OK).check([&] {
    EXPECT_THAT(ui.rows(list), ElementsAre(HasSubstr("Over Capacity (#20 ART) / Unscheduled (#20 ART, #40 DRAMA)")));
  });
  ui.click(OK);
  scheduleStudents();
  EXPECT_TRUE(otherUser("SELECT 1 FROM `1718_ScheduleGradesOther_180206_090000`"));
}

TEST_F(Scheduler, LocksAndGradesAreAskedAboutAndOneStudentIsScheduledDespiteTheLock) {
  put(clark, {{art}, {band}});
  ui.type(fromGrade, "9").type(toGrade, "9").click(OK);
  ui.check([&] { EXPECT_TRUE(schedulesAreFree()); }).answer("Some students already have grades for the year!", "No");
  scheduleStudents();
  lockSchedules(ScheduleLock::Trimesters1And2);
  ui.click(semester2).click(samePeriod).click(OK).answer("locked for the time frame");
  scheduleStudents();
  EXPECT_EQ(Preferences.SchedTimeFrame, Semester2Only);
  EXPECT_EQ(slotsOf(clark), (Slots{{art}, {band}}));

  ui.type(1101, "cla").click(2403).click(OK).check([&] {
    EXPECT_THAT(ui.rows(list), ElementsAre(HasSubstr("Unscheduled (#20 ART, #30 BAND)")));
    EXPECT_THAT(ui.text(2501), HasSubstr("within 10 minutes."));
  });
  ui.click(OK);
  ScheduleAStudentCommand();
  EXPECT_EQ(slotsOf(clark), (Slots{{art}, {band}, {band, 2}}));
}

TEST_F(Scheduler, StopKeepsThoseBeforeIt) {
  for (const int student : {adams, baker}) put(student, {{band}});
  moveTo(baker, 12);
  ui.click(OK).whilePolling(Cancel, 2);
  scheduleStudents();
  EXPECT_EQ(slotsOf(baker), (Slots{{band, 1}, {band, 2}}));
  EXPECT_EQ(slotsOf(adams), (Slots{{band}}));
  EXPECT_TRUE(schedulesAreFree());
}

TEST_F(Scheduler, AFailedWriteLeavesEverybodyWholeAndIsCounted) {
  std::vector<StudentSlots> students;
  for (std::uint32_t n = 1; n <= 300; ++n) students.push_back({n, {{band, 1}, {band, 2}}});
  int stored = 0, partly = 0;
  SqlFault_EachStatement(
      [&] {
        ui.answer("");
        LockedSchedules schedules;
        const auto fault = std::exchange(sqlFault, {});
        EXPECT_TRUE(schedules.read());
        sqlFault = fault;
        stored = schedules.store(students);
        if (stored == 300) WarningBox("The script expects a message.");
        return stored == 300;
      },
      [&](int) {
        std::int64_t rows = 0;
        other.run(e, "DELETE FROM `1718_ScheduleGrades` WHERE StuRefNum <= 300", {}, &rows);
        EXPECT_EQ(rows, 2 * stored);
        partly += stored > 0;
      });
  EXPECT_GT(partly, 0);
}

TEST(TimeFrames, AreLockedByWhatTheyOverlap) {
  const char* const lockedBy[] = {"01111", "01001", "01101", "01000"};  // indexed by the lock's value
  for (int frame = EntireYear; frame <= Trimester3Only; ++frame)
    for (int lock = 0; lock < 5; ++lock)
      EXPECT_EQ(TimeFrameIsLocked(TimeFrame(frame), ScheduleLock(lock)), lockedBy[frame - 1][lock] == '1');
}

TEST_F(Scheduler, TheLockIsChangedOnOkAlone) {
  AdministratorLoggedIn = true;
  ui.click(2402).click(OK);
  LockingOptionsCommand();
  ui.click(2405).click(Cancel);
  LockingOptionsCommand();
  SessionPrivileges.Schedules = 2;
  ui.click(2405).click(OK).answer("read-only").click(Cancel);
  LockingOptionsCommand();
  EXPECT_EQ(IsScheduleLocked(), ScheduleLock::Semester1);
  SessionPrivileges.Schedules = 1;
  ui.click(2405).click(OK);
  LockingOptionsCommand();
  EXPECT_EQ(IsScheduleLocked(), ScheduleLock::None);
  AdministratorLoggedIn = false;
}

TEST_F(Scheduler, BulkLoadAddsCoursesAsFarAsThereIsRoom) {
  put(clark, Slots(59, {99}));
  ui.row(list, art - 1)
      .row(list, band - 1)
      .key("Alt+G")
      .type("9")
      .key("Return")
      .click(OK)
      .answer("1 student has some of these courses already.", "No")
      .answer("add ART, BAND to the schedules of 3 students in Grade 9.", "No")
      .click(OK)
      .answer("1 student has some of these courses already.", "Yes")
      .answer("3 students in Grade 9.", "Yes")
      .answer("Successfully loaded courses for 3 students.")
      .check([&] { EXPECT_THAT(ui.rows(list), ElementsAre("Clark, Jo  (103)")); })
      .click(OK);
  BulkLoadCoursesCommand();
  EXPECT_THAT(slotsOf(adams), SizeIs(5));
  EXPECT_EQ(slotsOf(clark).front(), ScheduleSlot{art});
  EXPECT_THAT(slotsOf(clark), SizeIs(60));
  EXPECT_THAT(slotsOf(elsewhere), SizeIs(1));
  ui.row(list, art - 1).key("Alt+G").type("9").key("Return").click(OK).answer("Add them a second time?", "No");
  ui.answer("Everybody already has these courses.");
  ui.click(2402).click(OK).answer("No students were found for the requested advisor.").click(Cancel);
  BulkLoadCoursesCommand();
  EXPECT_THAT(slotsOf(adams), SizeIs(5));
}

TEST_F(Scheduler, StudentsAreMovedWithTheirGradesOrCopiedWithout) {
  ui.click(OK).answer("valid course number").type(1101, "12").pick(2702, 2).type(1102, "12").click(OK);
  ui.answer("destination section").pick(2704, 3).click(OK).check([&] {
    EXPECT_EQ(ui.text(2502), "2 students");
    EXPECT_THAT(ui.text(2504), testing::StartsWith("Course: 12  Yr Sem 1  Per 4  1"));
    EXPECT_FALSE(ui.visible(2505));
    Connection otherDesk;  // where grades are entered in the meantime
    TestDatabase_Open(otherDesk);
    SqlErrorList e;
    EXPECT_EQ(otherDesk.run(e, "UPDATE " + SqlName(names::ScheduleGrades) + " SET TermGrade=5 WHERE Courses=12"), 0);
  });
  ui.click(OK).answer("Successfully updated schedules for 2 students.");
  MoveStudentsCommand();
  EXPECT_EQ(slotsOf(adams).front(), (ScheduleSlot{algebra, 3, 0, {.term = 5}, {.exam = A}}));
  EXPECT_EQ(slotsOf(elsewhere).front().section, 1);

  ui.pick(2701, 2)
      .type(1101, "20")
      .pick(2702, 2)
      .type(1102, "30")
      .pick(2704, 2)
      .click(OK)
      .click(OK)
      .answer("1 student.");
  MoveStudentsCommand();
  EXPECT_THAT(slotsOf(adams), SizeIs(4));
}

TEST_F(Scheduler, AnotherClassCanBeNamedAfterAnEmptyOne) {
  ui.type(1101, "99").type(1102, "12").pick(2704, 2).click(OK).answer("No students were in the selected").click(Cancel);
  MoveStudentsCommand();
}

TEST_F(Scheduler, NobodyIsMovedIntoASectionThatAnotherDeskHasDeleted) {
  const Slots before = slotsOf(adams);
  ui.type(1101, "12").pick(2702, 2).type(1102, "12").pick(2704, 3).check([&] {
    otherUser("UPDATE " + SqlName(names::CourseSections) + " SET IsInUse=0 WHERE CourseNum=12 AND SectionID=3");
  });
  ui.click(OK).answer("Another user has deleted the section");
  MoveStudentsCommand();
  EXPECT_EQ(slotsOf(adams), before);
}

TEST_F(Scheduler, CopyingTellsOfFullSchedulesAndSections) {
  otherUser("UPDATE " + SqlName(names::CourseSections) + " SET Capacity=1 WHERE CourseNum=20");
  Slots full(60, {99});
  full.front() = {band, 1};
  for (const int student : {adams, baker}) put(student, {{band, 1}});
  put(clark, full);
  ui.pick(2701, 2).type(1101, "30").pick(2702, 2).type(1102, "20").pick(2704, 2).click(OK);
  ui.check([&] { EXPECT_THAT(ui.rows(list), ElementsAre("Clark, Jo  (103)")); }).click(OK).check([&] {
    EXPECT_EQ(ui.text(2506), "The section will have 2 students, but a capacity of 1.");
  });
  ui.click(OK).answer("2 students");
  MoveStudentsCommand();
  EXPECT_EQ(slotsOf(clark), full);
}

TEST_F(Scheduler, NobodyIsMovedOrCopiedIntoASectionTwice) {
  const Slots inside{{algebra, 0}, {algebra, 3, 0, {.term = B}}}, outside{{algebra}, {algebra}};
  const ItemId count = 2502;
  for (const int action : {1, 2}) {
    put(adams, {});
    put(baker, inside);
    put(clark, outside);
    ui.pick(2701, action).type(1101, "12").type(1102, "12").pick(2704, 3).click(OK);
    ui.check([&] { EXPECT_THAT(ui.rows(list), ElementsAre("Baker, Jo  (102)")); }).click(OK);
    ui.check([&] { EXPECT_EQ(ui.text(count), "1 student"); }).click(OK).answer("the schedule for 1 student.");
    MoveStudentsCommand();
    EXPECT_EQ(slotsOf(baker), inside);
    EXPECT_EQ(std::ranges::count(slotsOf(clark), 3, &ScheduleSlot::section), 1);
  }
}
}  // namespace
