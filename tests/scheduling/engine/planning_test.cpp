#include "scheduling/aid/aid_times.h"
#include "scheduling/aid/aid_window.h"
#include "scheduling/class_lists/unscheduled_students.h"
#include "scheduling/conflicts/conflict_analysis.h"
#include "scheduling/conflicts/conflict_reports.h"
#include "scheduling/engine/scheduling_school.h"
#include "scheduling/schedule_rows.h"
#include "scheduling/study/study_data_window.h"
#include "scheduling/study/study_reports.h"
#include "scheduling/study_halls.h"
#include "staff/teachers_rooms.h"

namespace {
using namespace scheduling;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;
using testing::StartsWith;

class Planning : public SchedulingSchool {
 protected:
  void SetUp() override {
    SchedulingSchool::SetUp();
    TestDatabase_Make({&names::SysInfo_StudyData});
    LastPeriodNumber = 3;
    CycleDayCount = 2;
    offer(drama, "DRAMA", Term::Sem1, {{Term::Sem2, 3}});
    TeacherRoomTables staff;
    staff.TeacherNames[1] = "Berg";
    staff.TeacherNames[2] = "Cole";
    staff.RoomNames[1] = "101";
    staff.RoomNames[12] = "Library";
    ASSERT_TRUE(SaveTeachersAndRooms(staff));
  }
};

TEST_F(Planning, ConflictsAreCountedAndPrintedWithTheCoursesToBlame) {
  put(adams, {{art}, {band}, {drama}});
  put(baker, {{art}, {band, 1, LockedIntoSection}});
  put(clark, {{art}});
  ui.type(1101, "9").type(1102, "10").click(1061).check([&] {
    EXPECT_THAT(ui.rows(2601), ElementsAre("9 | 1 / 3 = 33% | 2 / 3 = 67%", "10 | 0 / 0 = --% | 0 / 0 = --%"));
  });
  ui.click(1061);
  print();
  StudentConflictsCommand();
  const auto art = "20 | ART | Sem 1 | . | . | 2 | . | 1 | .", band = "30 | BAND | YrS1 | . | . | 2 | . | 1 | .";
  EXPECT_THAT(page(0, 2), ElementsAre(StartsWith("Adams, Jo"), art, band, StartsWith("Baker, Jo"), art, band));

  ui.row(2601, 0).click(2402).click(OK);
  print();
  ConflictsForAStudentCommand();
  EXPECT_THAT(page(1, 3), ElementsAre(art, band, StartsWith("30 | BAND | YrS2"), StartsWith("40 | DRAMA | Sem 2")));
}

TEST_F(Planning, AClassThatGoesOnIsInTheWayOfALaterOne) {
  offer(70, "TYPING", Term::Tri1, {{Term::Tri2, 2}});
  put(clark, {{art, 1}, {70}});
  Preferences.ScheduleSort = 1;
  ui.type(1101, "cla").click(2405).click(OK);
  print();
  ConflictsForAStudentCommand();
  EXPECT_THAT(page(0, 3), ElementsAre(StartsWith("20 | ART | Sem 1"), StartsWith("70 | TYPING | Tri 2")));
  EXPECT_EQ(EditStudentPosition, clark);  // Edit Schedules opens with Clark
}

TEST_F(Planning, AnalysisCountsStudentsOfCoursesThatCouldMeet) {
  offer(french, "FRENCH", Term::Sem1, {{Term::Sem1, 1}});
  allCourses[french].Sections[0].DaysMet = 0b10;
  ASSERT_TRUE(WriteCourseData());
  put(clark, {{algebra}, {art}, {drama}, {french}});
  ui.click(OK).row(2602, art - 1).type(1101, "2").click(OK).check([&] {
    EXPECT_EQ(ui.text(2501), "These courses have at most 2 conflicts with the course you selected.");
    EXPECT_THAT(ui.rows(2603), ElementsAre("12 | ALGEBRA I | 2", "20 | ART | 2", "40 | DRAMA | 0", "50 | FRENCH | 0"));
  });
  ui.doubleClick(2603, 0).check([&] { EXPECT_THAT(ui.rows(2602), ElementsAre("Adams, Jo", "Clark, Jo")); }).click(OK);
  ui.click(OK).type(1101, "1").click(OK).click(1062);
  print().click(OK).click(Cancel);
  ConflictAnalysisCommand();
  EXPECT_THAT(page(0, 2),
              ElementsAre("Selected Courses:", HasSubstr("20  ART"), testing::_, "40 | DRAMA | 0", "50 | FRENCH | 0"));
}

TEST_F(Planning, TheAidScoresSectionsAndTimes) {
  offer(french, "FRENCH", Term::Sem1, {{Term::Sem1, 1}, {Term::Sem1, 2}});
  for (const int student : {adams, baker, clark}) put(student, {{art}, {drama}, {french}});
  allCourses[drama].Sections[0].EligiblePeriods = 0b1000;
  const auto run = StudentRun::load(Rows::Schedules);
  const CoRequests requests(members(*run), EntireYear);
  const std::vector<SchedAidUnit> units = SchedulingAid_BuildUnits(requests, EntireYear).value();
  std::vector<std::pair<int, int>> scores;
  for (const SchedAidUnit& unit : units) scores.emplace_back(unit.course, unit.score);
  EXPECT_EQ(scores, (decltype(scores){{drama, 0}, {art, 150}, {french, 75}, {french, 75}}));

  const auto timesOfFrench = [&] {
    std::string text;
    for (const auto& time : AidTimes(units[2], std::span(units).first(2)).candidates(requests, EntireYear, 0))
      text += Fmt("%d:%d ", time.period, time.score);
    return text;
  };
  EXPECT_EQ(timesOfFrench(), "1:0 3:0 2:150 ");
  allCourses[art].Sections[0].DaysMet = 0b10;
  EXPECT_EQ(timesOfFrench(), "2:-150 1:0 3:0 ");
}

TEST_F(Planning, TheAidPlacesSectionsAndStoresThemAtDoneAlone) {
  offer(french, "FRENCH", Term::Sem1, {{Term::Sem1, 3}, {Term::Sem1, 3}});
  for (CourseSectionRec* section : {&allCourses[art].Sections[0], &allCourses[french].Sections[0]}) {
    section->Teacher = section->Room = 1;
    section->DaysMet = 0b11;
  }
  ASSERT_TRUE(WriteCourseData());
  put(adams, {{art}});
  put(baker, {{french}});
  ui.click(OK).click(OK).check([&] {
    EXPECT_EQ(ui.text(2501), "2/3 Sections To Schedule");
    EXPECT_THAT(ui.rows(2602), ElementsAre("Sem 1 - 1  *Teacher & Room Conflict", "Sem 1 - 2", "Sem 1 - 3"));
    EXPECT_THAT(ui.rows(2701), Contains("1 | 2 | 2 | 2 | 2 | 2 | 2 | . | . | . | . | . | ."));
  });
  ui.click(1061).check([&] { EXPECT_THAT(ui.rows(2601), SizeIs(0)); }).key("Esc").key("Return");
  ui.check([&] { EXPECT_EQ(ui.text(2501), "1/3 Sections To Schedule"); }).key("Esc").answer("are lost", "Yes");
  SchedulingAidCommand();
  EXPECT_EQ(allCourses[art].Sections[0].Period, 2);

  dropTables("%\\_180206\\_%");
  ui.check([&] { EXPECT_EQ(ui.text(1103), "2"); }).type(1103, "1").click(1001).click(OK).idle();
  ui.answer("Auto-mode stopped because the best time")
      .click(OK)
      .answer("select a teacher and room")
      .answer("Congratulations");
  ui.pick(2702, "Cole")
      .click(OK)
      .answer("Please select a room")
      .pick(2703, "Library")
      .row(2602, 1)
      .click(OK)
      .answer("has completed");
  SchedulingAidCommand();
  const auto sections = storedCourse(french).Sections;
  EXPECT_THAT((std::array{sections[0].Period, sections[1].Period, sections[1].Teacher, sections[1].Room}),
              ElementsAre(2, 3, 2, 12));
}

TEST_F(Planning, TheAidRefusesSectionsThatCannotBePlaced) {
  const std::pair<const char*, void (*)()> faults[] = {
      {"one course (#20 ART) has a section with inconsistent", [] { allCourses[art].Sections[0].EligibleTerms = 0; }},
      {"year course (#30 BAND) has a section with inconsistent",
       [] { allCourses[band].Sections[0].EligibleTerms = 3; }},
      {"(#30 BAND) has a section with an undetermined term",
       [] { allCourses[band].Sections[0].TermCode = Term::Year; }}};
  for (const auto& [message, spoil] : faults) {
    spoil();
    ASSERT_TRUE(WriteCourseData());
    dropTables("%\\_180206\\_%");
    ui.click(OK).answer(message);
    SchedulingAidCommand();
  }
}

TEST_F(Planning, StudyRoomsAreTypedSteppedAndFilled) {
  constexpr ItemId room = 1101, fill = 1061, save = 1062;
  ui.pick(2701, "9").cell(1201, {1, 2}).type("12").check([&] { EXPECT_EQ(ui.text(2505), "Library"); }).key("Right");
  for (const char* typed : {"-5", "150"})
    ui.type(typed).answer("from 0 to 99").check([&] { EXPECT_EQ(ui.text(room), "0"); });
  ui.key("Left").key("Right");  // moving changes nothing
  ui.type("99").key("Return").type("4").click(save);
  ui.cell(1401, {2, 1}).type("1").click(fill);
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); }; });
  ui.click(OK)
      .answer("Save changes?", "Yes")
      .answer("")
      .check([] { sqlFault = {}; })
      .click(OK)
      .answer("Save changes?", "Yes");
  EditStudyDataWindow();
  ASSERT_TRUE(ReadStudyData());
  const auto& ninth = CurrentAdminInfo->StudyHallGrid[9];
  EXPECT_THAT((std::array{ninth[0][1][1], ninth[1][0][1], ninth[1][0][2], ninth[2][0][2], ninth[3][1][2]}),
              ElementsAre(12, 99, 4, 1, 1));

  SessionPrivileges.Schedules = 2;
  Preferences.ScheduleSort = 1;
  ui.type("5").answer("read-only").check([&] { EXPECT_FALSE(ui.visible(1501) || ui.enabled(save)); }).click(OK);
  EditStudyDataWindow();
}

TEST_F(Planning, FreeStudentsAreCountedAndListedByPeriodAndRoom) {
  StudyHallGrid rooms{};
  rooms[9][0][1][1] = 12;
  ASSERT_TRUE(WriteStudyData(rooms));
  ui.click(OK);
  print();
  StudyAnalysisCommand();
  EXPECT_THAT(page(0, static_cast<int>(ui.printed.at(0).size()) - 3),
              ElementsAre("1 | 1 | 3", "2 | 2 | 3", "3 | 3 | 3"));

  ui.type(1102, "2").type(1104, "4").click(OK).answer("from 0 to 3").type("2").click(OK);
  print();
  StudyListsCommand();
  ASSERT_THAT(ui.printed, SizeIs(3));
  EXPECT_THAT(page(1, 3), ElementsAre("1 | Baker, Jo | 102 | 9 | 1", "2 | Clark, Jo | 103 | 9 | 1"));
  EXPECT_THAT(page(2)[0], testing::ContainsRegex("Period 2 +Library +Quarter 1"));
  EXPECT_THAT(page(2, 3), SizeIs(3));
}

TEST_F(Planning, ManyStudyListsAreAskedAbout) {
  LastPeriodNumber = 9;
  CycleDayCount = 3;
  StudyHallGrid rooms{};
  for (int day = 0; day < 3; ++day) rooms[9][0][day].fill(day);
  ASSERT_TRUE(WriteStudyData(rooms));
  ui.click(OK);
  print().answer("There are 27 study lists", "No");
  StudyListsCommand();
  EXPECT_THAT(ui.printed, SizeIs(0));
}

TEST_F(Planning, UnscheduledStudentsAreListedForEachRequest) {
  put(clark, {{art}, {art, 9}, {drama, 1}});
  ui.type(1101, "599").type(1102, "1").click(OK);
  print();
  UnscheduledStudentsCommand();
  ASSERT_THAT(ui.printed, SizeIs(1));
  EXPECT_THAT(page(0), ElementsAre(HasSubstr("Terms offered: Sem 1"), testing::_, "1 | Clark, Jo | 103 | 9",
                                   "2 | Clark, Jo | 103 | 9"));
}
}  // namespace
