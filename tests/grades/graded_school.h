#pragma once
// A high school with letter grades and three courses, for the tests of the Grades menus.
#include <gmock/gmock.h>

#include "grades/gpa/gpa.h"
#include "platform/files.h"
#include "session/admin_info.h"
#include "session/built_in_menus.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "support/database.h"
#include "support/district.h"
#include "support/students.h"
#include "support/ui_script.h"

class GradedSchool : public testing::Test {
 protected:
  using Lines = std::vector<std::string>;
  static constexpr std::uint8_t Incomplete = 1, F = 2, D = 4, C = 7, BMinus = 9, B = 10, BPlus = 11, AMinus = 12,
                                A = 13, Pass = 15;
  // English runs all year, in sections 1 and 2; the others run in the first semester. All have quarter grades too.
  static constexpr std::int16_t English = 1, Algebra = 2, Art = 3;

  GradedSchool() {
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Make({&names::Students, &names::ScheduleGrades, &names::ScheduleGradesOther, &names::Courses,
                       &names::CourseSections, &names::SysInfo_GradeValues, &names::SysInfo_Comments});
    for (const int building : {0, 5}) {  // the open one last
      RegisterSysInfoTables(building, CurrentSchoolYear);
      TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
    }
    run("INSERT INTO " + SqlName(names::Courses) + " (CourseNum) VALUES (1),(2),(3)");
    SessionPrivileges.Grades = SessionPrivileges.StandardsAndBenchmarks = 1;
    Preferences.MarkingSystem = 2;
    Preferences.GradingPeriod = 1;
    DistrictNumber = 625;
    HonorRoll = {2, {"A", "B"}, {3.667, 2.667}};
    MemList_Set({});
    makeGrades();
    makeCourses();
  }
  ~GradedSchool() override {
    MemList_Set({});
    SessionPrivileges = {};
    HonorRoll = {};
  }

  static ScheduleSlot graded(std::int16_t course, std::uint8_t term, std::uint8_t section = 1) {
    return {.course = course, .section = section, .first = {.subTerm = {term, term}, .term = term}};
  }
  static StuSchedGradesRec schedule(std::vector<ScheduleSlot> slots, float attempted = 0, float points = 0) {
    StuSchedGradesRec made{.earned = attempted, .attempted = attempted, .gradePoints = points};
    std::ranges::copy(slots, made.slots.begin());
    return made;
  }

  // Student n has the number 100 + n and the StuRefNum 1000 + n.
  int enroll(const char* lastName, int grade, const StuSchedGradesRec& grades,
             const std::function<void(StudentsRow&)>& change = {}) {
    StudentsRow row;
    row.QELRecordNumber = ++enrolled_;
    row.StudentID = 100 + enrolled_;
    row.StuRefNum = 1000 + enrolled_;
    row.LastName = lastName;
    row.FirstName = "Jo";
    row.Grade = static_cast<std::uint8_t>(grade);
    row.Gender = 'F';
    row.IsInUse = row.IsMember = row.IsRanked = true;
    row.DbBuildingNumber = 5;
    row.Homeroom = 1;
    if (change) change(row);
    if (auto stranger = TestStranger(row)) {
      stranger->QELRecordNumber = StrangersNumber;
      store(*stranger, grades);
    }
    store(row, grades);
    return enrolled_;
  }

  void run(const std::string& statement) {  // as another user
    Connection other;
    TestDatabase_Open(other);
    EXPECT_TRUE(SqlSucceeded(other.run(errors, statement))) << errors.message;
  }

  StuSchedGradesRec stored(int recordNumber) {
    SchedGradesByStuRefNum all;
    EXPECT_TRUE(SqlSucceeded(LoadFileIntoMem_ScheduleGrades(errors, all)));
    return all[1000 + recordNumber];
  }

  // Steps in the preview.
  UiScript& print() { return ui.system("print", "all").click(OK); }
  UiScript& askForFile() { return ui.system("print", "text").system("file", file.string()).click(OK); }

  Lines page(std::size_t n) const {
    return {ui.printed.at(n).begin() + 1, ui.printed.at(n).end()};
  }  // below the header
  Lines written() const {
    std::string text;
    EXPECT_EQ(File_ReadAll(file, text), noErr);
    Lines lines = Str_Split(text, '\r');
    lines.pop_back();
    return lines;
  }

  const TestDistrict district;
  const fs::path file = fs::temp_directory_path() / "grades report.txt";
  SqlErrorList errors;
  UiScript ui;

 private:
  void store(const StudentsRow& row, const StuSchedGradesRec& grades) {
    EXPECT_TRUE(SqlSucceeded(StudentsTable.insert(errors, row)));
    EXPECT_TRUE(SqlSucceeded(SqlInsertStudents_ScheduleGrades(errors, {{row.StuRefNum, grades}})));
    MemList_Put(row.QELRecordNumber, row);
  }

  void makeGrades() {
    GradeValueTable& grades = CurrentAdminInfo->GradeValues;
    grades[Incomplete].Name = "I ";
    grades[F] = {.Name = "F ", .IsInGPA = true};
    for (int n = 3; const char* name : {"D-", "D ", "D+", "C-", "C ", "C+", "B-", "B ", "B+", "A-", "A "}) {
      const auto value = static_cast<float>(Num_RoundDecimals((n - 1) / 3.0, 3));
      grades[n++] = {name, value, true, true, value + 1, value};
    }
    grades[Pass] = {.Name = "P ", .IsCredit = true};
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_GradeValues(errors, grades)));
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_Comments(errors, {"", "Excellent work", "Often late"})));
  }

  void makeCourses() {
    TeacherRoomTables staff;
    staff.TeacherNames = {"", "Olson", "Berg"};
    EXPECT_TRUE(SaveTeachersAndRooms(staff));
    std::vector<NewCoursesStruct> courses(4);
    for (std::uint8_t n = 1; const char* name : {"ENGLISH", "ALGEBRA", "ART"}) {
      NewCoursesStruct& course = courses[n];
      course.CourseName = course.StoredName = name;
      course.Weight = n == English ? 1 : 0.5;
      course.CourseTermType = n == English ? Term::Year : Term::Sem1;
      course.GpaVal = 14;
      course.GradCreditVal = 13;
      course.IsHonorRoll = course.IsReportCard = course.IsTermGrade = course.IsSubTerm1Gr = course.IsSubTerm2Gr = true;
      const std::uint8_t teacher = n == Algebra ? 2 : 1;
      course.Sections[0] = {true, 1, Term::Sem1, n++, 1, teacher};
    }
    courses[English].Sections[1] = {true, 2, Term::Sem2, 1, 1, 1};
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_Courses(errors, courses)));
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_CourseSections(errors, courses)));
    EXPECT_TRUE(LoadGradingTables());
  }

  int enrolled_ = 0;
};
