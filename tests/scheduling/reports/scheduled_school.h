#pragma once
// A building with three periods, a six-day cycle, three courses and three students, for the report tests.
#include <gmock/gmock.h>

#include "platform/files.h"
#include "scheduling/report_options.h"
#include "session/built_in_menus.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "support/database.h"
#include "support/district.h"
#include "support/students.h"
#include "support/ui_script.h"

class ScheduledSchool : public testing::Test {
 protected:
  using Lines = std::vector<std::string>;
  static constexpr std::int16_t Algebra = 12, Art = 20, Zoology = 599;
  static constexpr std::uint8_t readOnly = 2, noAccess = 3;

  ScheduledSchool() {
    BuildPopupMenus();
    TestDatabase_Open();
    for (const int building : {0, 12, 5}) {  // the open one last
      RegisterSysInfoTables(building, CurrentSchoolYear);
      TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
    }
    TestDatabase_Make({&names::Students, &names::Courses, &names::CourseSections, &names::ScheduleGrades,
                       &names::ScheduleGradesOther, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther,
                       &names::Lock_Schedule, &names::SysInfo_StudyData, &names::SysInfo_GradeValues,
                       &names::SysInfo_Comments});
    run("INSERT INTO " + SqlName(names::Lock_Schedule) + " (IsLocked) VALUES (0)");
    reset();
    SessionPrivileges.Schedules = SessionPrivileges.Grades = readOnly;
    LastPeriodNumber = 3;
    CycleDayCount = 6;
    CycleDayLabels = "123456      ";
    addStaff();
    addCourses();
    enroll("Vang", 10, 'M', {{Art, 60}, {Algebra, 1, 'c'}, {Algebra, 3, 'c'}});
    enroll("Adams", 9, 'F', {{Algebra, 1}, {Algebra, 3}, {Art}, {Zoology}});
    enroll("Newcomer", 9, 'F', {});
    enroll("Former", 12, 'F', {{Algebra, 1}}, [](StudentSummaryRecord& s) { s.IsMember = false; });
    enroll("Elsewhere", 8, 'F', {{Algebra, 1}}, [](StudentSummaryRecord& s) { s.DbBuildingNumber = 12; });
  }
  ~ScheduledSchool() override { reset(); }

  // Student n has the number 100 + n and the StuRefNum n.
  void enroll(const char* lastName, int grade, char sex, const std::vector<ScheduleSlot>& slots,
              const std::function<void(StudentSummaryRecord&)>& change = {}) {
    StudentSummaryRecord student;
    student.StuRefNum = ++enrolled_;
    student.StudentID = 100 + enrolled_;
    student.LastName = lastName;
    student.FirstName = "Jo";
    student.Grade = static_cast<std::uint8_t>(grade);
    student.Gender = sex;
    student.IsInUse = student.IsMember = true;
    student.DbBuildingNumber = 5;
    if (change) change(student);
    TestStudent_Store(student);
    StuSchedGradesRec schedule;
    std::ranges::copy(slots, schedule.slots.begin());
    EXPECT_TRUE(SqlSucceeded(SqlWriteStudent_ScheduleGrades(errors, student.StuRefNum, schedule)));
  }

  // Steps in the preview.
  UiScript& print() { return ui.system("print", "all").click(OK); }
  UiScript& askForFiles(int count = 1) {
    ui.system("print", "text");
    for (int n = 0; n < count; ++n) ui.system("file", file(n).string());
    return ui.click(OK);
  }

  static fs::path file(int n) { return fs::temp_directory_path() / Fmt("schedule report %d.txt", n); }
  static std::string written(int n = 0) {
    std::string text;
    EXPECT_EQ(File_ReadAll(file(n), text), noErr);
    return text;
  }
  Lines page(std::size_t n, int withoutLines = 1) const {
    return {ui.printed.at(n).begin() + withoutLines, ui.printed.at(n).end()};
  }

  const TestDistrict district;
  SqlErrorList errors;
  UiScript ui;

 private:
  static void reset() {
    MemList_Set({});
    allCourses.assign(CourseCount, {});
    Preferences = {};
    SessionPrivileges = {};
    StateSelector = Minnesota;
    scheduling::lastCourseSort = scheduling::CourseSort::Number;
  }

  void run(const std::string& statement) { EXPECT_TRUE(SqlSucceeded(SqlDefaultConnection.run(errors, statement))); }

  static void addStaff() {
    TeacherRoomTables staff;
    staff.TeacherNames[1] = "Berg";
    staff.TeacherNames[2] = "Cole";
    staff.RoomNames[1] = "101";
    staff.RoomNames[2] = "Studio";
    EXPECT_TRUE(SaveTeachersAndRooms(staff));
  }

  void addCourses() {
    const auto course = [&](int number, const char* name, TermType terms, float weight) -> NewCoursesStruct& {
      run(Fmt("INSERT INTO %s (CourseNum) VALUES (%d)", SqlName(names::Courses).c_str(), number));
      allCourses[number] = {.StoredName = name, .Weight = weight, .CourseTermType = static_cast<std::uint8_t>(terms)};
      return allCourses[number];
    };
    NewCoursesStruct& algebra = course(Algebra, "MATH I#2", Term::Year, 1);
    algebra.IsTermGrade = algebra.IsTermExam = true;
    algebra.Equivalency = 2;
    algebra.WorldLanguage = 4;
    algebra.Sections[0] = {true, 1, Term::Sem1, 1, 0b010101, 1, 1, 25};
    algebra.Sections[1] = {true, 2, Term::Sem1, 2, 0b111111};
    algebra.Sections[2] = {true, 3, Term::Sem2, 1, 0b111111, 1, 1};
    NewCoursesStruct& art = course(Art, "ART", Term::Sem1, 0.5);
    art.BlockLength = 1;
    art.Sections[0] = {true, 1, Term::Sem1, 255};
    art.Sections[59] = {true, 60, Term::Sem2, 2, 0b111111, 2, 2, 0, 0b10, 0b1100};
    course(Zoology, "ZOOLOGY", Term::Qtr1, 0.25);
    EXPECT_TRUE(WriteCourseData());
  }

  int enrolled_ = 0;
};
