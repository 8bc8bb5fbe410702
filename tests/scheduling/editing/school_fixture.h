#pragma once
// A high school with three courses and three students. A student in another building takes the same course number.
#include <gmock/gmock.h>

#include "grades/vocabulary/grade_values.h"
#include "scheduling/schedule_slots.h"
#include "session/admin_info.h"
#include "session/built_in_menus.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/records/student_records.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

class EditingFixture : public testing::Test {
 protected:
  static constexpr std::int16_t algebra = 12, art = 20, band = 30;
  static constexpr int adams = 1, baker = 2, clark = 3, elsewhere = 4;
  static constexpr std::uint8_t A = 2, B = 3;

  void SetUp() override {
    StateSelector = Minnesota;
    TestDatabase_Open();
    TestDatabase_Open(other);
    TestDatabase_Make({&names::Students, &names::ScheduleGrades, &names::ScheduleGradesOther, &names::Courses,
                       &names::CourseSections, &names::Lock_Schedule, &names::SysInfo_GradeValues});
    for (const int building : {5, 0})
      for (TableName* table :
           {&names::SysInfo_Teachers, &names::SysInfo_Rooms, &names::SysInfo_AdminInfo, &names::SysInfo_DaysCycle}) {
        const TableName::Switch ofBuilding(*table, table->made(2017, building));
        TestDatabase_Make({table});
      }
    BuildPopupMenus();
    SessionPrivileges.Schedules = SessionPrivileges.Grades = 1;
    CurrentAdminInfo->DaysInCycle = 5;
    CurrentAdminInfo->SchoolPeriods = 7;
    ASSERT_TRUE(WriteAdminInfo(*CurrentAdminInfo));
    addGrades();
    addCourses();
    addStudents();
  }
  void TearDown() override {
    MemList_Set({});
    allCourses.assign(CourseCount, {});
    SessionPrivileges = {};
    StateSelector = Minnesota;
  }

  void addGrades() {
    GradeValueTable grades{};
    grades[1].Name = "I ";
    grades[A] = {.Name = "A ", .Value = 4, .IsCredit = true, .IsInGPA = true};
    grades[B] = {.Name = "B ", .Value = 3, .IsCredit = true, .IsInGPA = true};
    ASSERT_EQ(SqlWriteAll_SysInfo_GradeValues(e, grades), 0);
  }

  void addCourse(int number, const char* name, TermType family, std::vector<std::pair<TermType, int>> sections) {
    NewCoursesStruct& course = allCourses[number];
    course = {.StoredName = name, .Weight = 1, .GradCreditVal = 4, .GpaVal = 5, .IsTermGrade = true};
    course.GradeLevelFlag = 1 << 9;
    course.CourseTermType = family;
    for (std::uint8_t n = 0; n < sections.size(); ++n)
      course.Sections[n] = {.IsInUse = true,
                            .SectionID = static_cast<std::uint8_t>(n + 1),
                            .TermCode = static_cast<std::uint8_t>(sections[n].first),
                            .Period = static_cast<std::uint8_t>(sections[n].second),
                            .DaysMet = 1,
                            .Capacity = 2};
  }
  void addCourses() {
    ASSERT_EQ(SqlDefaultConnection.run(e, "INSERT INTO `005_1718_Courses` (CourseNum) SELECT seq FROM seq_1_to_599"),
              0);
    allCourses.assign(CourseCount, {});
    addCourse(algebra, "ALGEBRA I#2", Term::Year, {{Term::Sem1, 1}, {Term::Sem2, 1}, {Term::Sem1, 4}});
    addCourse(art, "ART", Term::Sem1, {{Term::Sem1, 2}});
    addCourse(band, "BAND", Term::Year, {{Term::Sem1, 2}, {Term::Sem2, 2}});
    ASSERT_TRUE(WriteCourseData());
  }

  void addStudents() {
    for (int n = 1; const char* name : {"Adams", "Baker", "Clark", "Davis"}) {
      StudentSummaryRecord student;
      student.LastName = name;
      student.FirstName = "Jo";
      student.Grade = 9;
      student.DbBuildingNumber = n == elsewhere ? 12 : 5;
      student.StudentID = 100 + n;
      student.StuRefNum = 7'000'000 + n;
      student.IsInUse = student.IsMember = true;
      ASSERT_TRUE(WriteStudentRecord_Summary(n++, student));
    }
    ASSERT_TRUE(RefreshMemoryList());
    const ScheduleSlot graded{algebra, 1, LockedIntoSection, {.term = B}, {.exam = A}};
    put(adams, {graded, {algebra, 2}, {art, 1}});
    put(baker, {{algebra, 1, Term::Sem1}, {algebra, 2}});
    put(elsewhere, {graded});
  }

  void put(int student, std::vector<ScheduleSlot> slots) {
    StuSchedGradesRec schedule;
    std::ranges::copy(slots, schedule.slots.begin());
    ASSERT_TRUE(WriteStudentRecord_ScheduleGrades(student, schedule));
  }
  std::vector<ScheduleSlot> slotsOf(int student) {  // as stored, by course
    StuSchedGradesRec schedule;
    EXPECT_NE(ReadStudentRecord_ScheduleGrades(student, false, schedule), Access::Failed);
    return {schedule.slots.begin(), std::ranges::find(schedule.slots, 0, &ScheduleSlot::course)};
  }
  NewCoursesStruct storedCourse(int number) {
    EXPECT_TRUE(LoadCourseData());
    return allCourses[number];
  }
  bool otherUser(const std::string& statement) { return SqlSucceeded(other.run(e, statement)); }

  TestDistrict district;
  Connection other;
  SqlErrorList e;
  UiScript ui;
};
