#include "session/course_table.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "session/admin_info.h"
#include "session/preferences.h"
#include "session/session.h"
#include "support/database.h"
#include "support/ui_script.h"

using testing::ElementsAre;

namespace {
// `sections`: each a term and a period.
NewCoursesStruct Course(const char* name, TermType terms, std::initializer_list<std::pair<int, int>> sections) {
  NewCoursesStruct course{.CourseName = name, .StoredName = name};
  course.CourseTermType = static_cast<std::uint8_t>(terms);
  for (std::size_t n = 0; const auto& [term, period] : sections) {
    course.Sections[n] = {.IsInUse = true,
                          .SectionID = static_cast<std::uint8_t>(n + 1),
                          .TermCode = static_cast<std::uint8_t>(term),
                          .Period = static_cast<std::uint8_t>(period)};
    ++n;
  }
  return course;
}

class CourseTableTest : public testing::Test {
 protected:
  void SetUp() override {
    allCourses.assign(CourseCount, {});
    CycleDayCount = 6;
    CycleDayLabels = "123456789012";
  }
  void TearDown() override {
    allCourses.assign(CourseCount, {});
    DistrictNumber = 0;
    Preferences.ScheduleSort = 0;
  }
};

class CourseDataTest : public CourseTableTest {
 protected:
  void SetUp() override {
    CourseTableTest::SetUp();
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Courses, &names::CourseSections});
    ASSERT_EQ(SqlDefaultConnection.run(e,
                                       "INSERT INTO `000_1718_Courses` (CourseNum,CourseName) VALUES "
                                       "(12,'ALGEBRA I#2'),(13,'###'),(14,'##ART  #1#2')"),
              0);
    ASSERT_EQ(SqlDefaultConnection.run(
                  e, "INSERT INTO `000_1718_CourseSections` (CourseNum,SectionID,IsInUse,TermCode) VALUES (12,60,1,2)"),
              0);
  }
  void TearDown() override { CourseTableTest::TearDown(); }
  SqlErrorList e;
};
}  // namespace

TEST_F(CourseDataTest, NamesAreShownUpToTheirHashAndStoredWhole) {
  ASSERT_TRUE(LoadCourseData());
  EXPECT_EQ(allCourses[12].CourseName, "ALGEBRA I");
  EXPECT_EQ(allCourses[13].CourseName, "");
  EXPECT_EQ(allCourses[14].CourseName, "ART  ");
  allCourses[14].StoredName = "ART";
  ASSERT_TRUE(WriteCourseData());
  EXPECT_EQ(allCourses[14].CourseName, "ART");
  ASSERT_TRUE(ReadCourseDataWithoutSections());
  EXPECT_EQ(allCourses[12].CourseName, "ALGEBRA I#2");
  EXPECT_EQ(CountSectionsInUse(12), 0);
}

TEST_F(CourseDataTest, AFailedReadOrWriteLosesNothing) {
  ASSERT_TRUE(LoadCourseData());
  const auto before = allCourses;
  UiScript ui;
  const auto refused = [&](bool (*operation)()) {  // fails at the sections
    ui.answer("refused");
    sqlFault = [](std::string_view text) { return text.find("CourseSections") != text.npos; };
    EXPECT_FALSE(operation());
    sqlFault = {};
  };
  refused(LoadCourseData);
  EXPECT_EQ(allCourses, before);
  const AllOrNothing changing;
  ASSERT_TRUE(LockCourseData());
  allCourses[12].Weight = 1;
  refused(WriteCourseData);
  EXPECT_TRUE(SqlDefaultConnection.inTransaction);  // and locked
  ASSERT_TRUE(LoadCourseData());
  EXPECT_EQ(allCourses, before);
}

TEST_F(CourseDataTest, OneUserAtATimeChangesThem) {
  Connection other;
  TestDatabase_Open(other);
  ASSERT_EQ(other.run(e, "START TRANSACTION"), 0);
  ASSERT_EQ(other.run(e, "UPDATE `000_1718_CourseSections` SET Period=1"), 0);
  SqlDefaultConnection.setLockWait(e, 0);
  UiScript ui;
  ui.answer("Course Data is locked.");
  {
    const AllOrNothing changing;
    EXPECT_FALSE(LockCourseData());
  }
  other.setLockWait(e, 0);
  EXPECT_EQ(other.run(e, "UPDATE `000_1718_Courses` SET Weight=1"), 0) << "no lock is left behind";
  ASSERT_EQ(other.run(e, "ROLLBACK"), 0);
  const AllOrNothing changing;
  ASSERT_TRUE(LockCourseData());
  EXPECT_NE(other.run(e, "UPDATE `000_1718_Courses` SET Weight=1"), 0);
}

TEST_F(CourseTableTest, SectionsInUseAreNotAllActive) {
  allCourses[7] = Course("ALGEBRA I", Term::Year, {{2, 3}, {3, 255}, {0, 4}, {2, 12}, {3, 1}});
  auto& sections = allCourses[7].Sections;
  sections[0].Teacher = 5;
  sections[0].Room = 100;
  sections[0].DaysMet = 0b1010101;
  sections[0].EligibleTerms = 0b10;
  sections[4].SectionID = 6;  // damaged
  sections[4].Teacher = 9;
  CurrentAdminInfo->TeacherNames[5] = "Olson, K";

  const std::optional<int> none;
  const struct {
    int section;
    bool active;
    int termCode;
    std::optional<int> term, period, teacher;
    const char *periodText, *shortText;
  } cases[] = {
      {0, false, 0, none, none, none, "?", "ALGEBRA I Yr S- P0"},
      {1, true, 2, 2, 3, 5, "3", "ALGEBRA I Yr S1 P3"},
      {2, false, 3, none, none, 0, "-", "ALGEBRA I Yr S2 P0"},
      {3, false, 0, none, none, 0, "4", "ALGEBRA I Yr S- P0"},
      {4, true, 2, 2, none, 0, "-", "ALGEBRA I Yr S1 P0"},
      {5, false, 0, none, none, 9, "1", "ALGEBRA I Yr S- P0"},
      {61, false, 0, none, none, none, "?", "ALGEBRA I Yr S- P0"},
      {-1, false, 0, none, none, none, "?", "ALGEBRA I Yr S- P0"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.section);
    EXPECT_EQ(IsSectionActive(7, c.section), c.active);
    EXPECT_EQ(GetSectionTermCode(7, c.section), c.termCode);
    EXPECT_EQ(GetSectionTerm(7, c.section), c.term);
    EXPECT_EQ(GetSectionPeriod(7, c.section), c.period);
    EXPECT_EQ(GetSectionTeacher(7, c.section), c.teacher);
    EXPECT_EQ(FormatSectionPeriod(7, c.section), c.periodText);
    EXPECT_EQ(CourseSectionShortText(7, c.section), c.shortText);
  }
  EXPECT_FALSE(IsSectionActive(0, 1) || IsSectionActive(600, 1) || IsSectionActive(-1, 1) || IsYearCourse(600));
  EXPECT_EQ(GetSectionTeacherName(7, 1), "Olson, K");
  EXPECT_EQ(GetSectionRoomName(7, 1), "");
  EXPECT_EQ(Sect_DaysMetToText(7, 1), "135");
  EXPECT_EQ(GetSectionDaysMet(7, 1), 0b010101);
  EXPECT_THAT(GetSectionEligibleTermTypes(7, 1), ElementsAre(Term::Sem2));
  EXPECT_EQ(GetCourseEligibleTerms(7), 0b10);
  EXPECT_EQ(CountSectionsInUse(7), 5);
  EXPECT_THAT(ListSectionsInUseSorted(7, 0), ElementsAre(3));
  EXPECT_EQ(CountSectionsByTerm(7)[3], 1);
}

TEST_F(CourseTableTest, ListsAreInOrder) {
  allCourses[7] = Course("zeta", Term::Sem1, {{2, 3}, {1, 1}, {2, 1}, {2, 255}});
  EXPECT_THAT(ListActiveSectionsSorted(7), ElementsAre(2, 3, 1));
  EXPECT_THAT(ListActiveSectionsSorted(7, Term::Sem1), ElementsAre(3, 1));
  EXPECT_THAT(ListSectionsInUseSorted(7), ElementsAre(2, 3, 1, 4));

  allCourses[3] = {.CourseName = "Alpha", .StoredName = "Alpha#2"};
  allCourses[9] = {.CourseName = "ALPHA", .StoredName = "ALPHA#1"};
  const auto first = [](CourseOrder order) {
    auto all = BuildCourseSortIndex(order);
    EXPECT_EQ(all.size(), 599u);
    all.resize(4);
    return all;
  };
  EXPECT_THAT(first(CourseOrder::Number), ElementsAre(1, 2, 3, 4));
  EXPECT_THAT(first(CourseOrder::Name), ElementsAre(3, 9, 7, 1));
  EXPECT_THAT(first(CourseOrder::StoredName), ElementsAre(9, 3, 7, 1));
}

TEST_F(CourseTableTest, GradesFromWhichCoursesCount) {
  allCourses[7] = Course("ART", Term::Sem1, {{2, 3}, {2, 255}});
  allCourses[7].GradCreditVal = 4;
  allCourses[7].GpaVal = 3;
  allCourses[8] = Course("BAND", Term::Sem1, {{2, 3}});
  allCourses[8].GpaVal = 1;
  const auto start = [](StuSchedGradesRec schedule) {
    const auto [gpa, credit] = GetCumStartGrades(schedule);
    return std::pair(gpa, credit);
  };
  StuSchedGradesRec schedule;
  schedule.slots[0] = {.course = 8, .section = 1};
  schedule.slots[1] = {.course = 7, .section = 2};
  EXPECT_EQ(start(schedule), std::pair(13, 13));
  schedule.slots[1].section = 1;
  EXPECT_EQ(start(schedule), std::pair(11, 9));
  schedule.attempted = 0.5F;
  EXPECT_EQ(start(schedule), std::pair(0, 9));
}

TEST_F(CourseTableTest, SchedulesAreShownInTheOrderOfTheDay) {
  for (int n = 1; n <= 9; ++n) allCourses[static_cast<std::size_t>(n)] = Course("X", Term::Year, {{2, 1}});
  allCourses[5].Sections[0].DaysMet = 0b01;
  allCourses[6].Sections[0].DaysMet = 0b11;
  const std::vector<ScheduleLine> lines = {{},
                                           {Term::Sem2, 1, 2, 1},
                                           {Term::None, 2, 0, 0},
                                           {Term::Year, 3, 1, 1},
                                           {Term::Sem1, 4, 3, 1},
                                           {Term::Sem1, 5, 2, 1},
                                           {Term::Sem1, 6, 2, 1},
                                           {Term::Qtr2, 7, 1, 1},
                                           {Term::Sem1, 8, 2, 0},
                                           {Term::Sem1, 600, 2, 0, 0b10},
                                           {Term::Tri2, 9, 9, 1}};
  const auto order = [&](int sort, int district) {
    Preferences.ScheduleSort = static_cast<std::int16_t>(sort);
    DistrictNumber = district;
    auto sorted = lines;
    std::ranges::sort(sorted, ScheduleLineBefore);
    std::string courses;
    for (const auto& line : sorted) courses += (courses.empty() ? "" : " ") + std::to_string(line.Course);
    return courses;
  };
  EXPECT_EQ(order(0, 1), "7 6 5 600 8 4 9 3 1 2 0");
  EXPECT_EQ(order(0, 1102), "6 5 600 8 4 7 9 2 1 3 0");
  EXPECT_EQ(order(0, 2081), "6 5 600 7 8 4 9 3 1 2 0");
  EXPECT_EQ(order(1, 1), "7 6 5 600 8 4 1 9 3 2 0");

  Preferences.ScheduleSort = 0;
  EXPECT_TRUE(ScheduleTermGroupDiffers(Term::Tri2, Term::Year));
  EXPECT_FALSE(ScheduleTermGroupDiffers(Term::Tri1, Term::Tri2));
  Preferences.ScheduleSort = 1;
  EXPECT_TRUE(ScheduleTermGroupDiffers(Term::Tri1, Term::Tri2));
  EXPECT_FALSE(ScheduleTermGroupDiffers(Term::Tri3, Term::Year));
}
