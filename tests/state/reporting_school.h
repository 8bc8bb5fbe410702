#pragma once
// Building 5 of district 1234 in 2017-18, on March 27, 2018 at 14:25:09. School is from Monday to Friday; day 1 is
// Monday, August 21, and day 180, the last, is Friday, April 27.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "platform/files.h"
#include "session/admin_info.h"
#include "session/built_in_menus.h"
#include "session/course_table.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/other_tables.h"
#include "students/records/attendance_record.h"
#include "students/records/contacts.h"
#include "students/records/lunch_records.h"
#include "support/database.h"
#include "support/district.h"
#include "support/fixed_clock.h"
#include "support/students.h"
#include "support/told_faults.h"
#include "support/ui_script.h"

template <int State>
class ReportingSchool : public testing::Test {
 protected:
  static constexpr int lastDay = 180, gradeA = 2, gradeF = 3, gradeW = 4;

  struct Pupil : StudentSummaryRecord {
    GeneralStudentRow general = {};
    StudentContactRef personal = {};
    AttendanceRec attendance = {};
    StuSchedGradesRec grades = {};
    std::vector<EnrollmentHistoryRecord> stays = {};
    char lunch = 0;

    void mark(int day, Mark am, Mark pm) { attendance.AttendanceValue[day - 1] = ComposeAttDayCode({am, pm}); }
    void away(int from, int to) {
      std::fill_n(attendance.AttendanceValue.begin() + from - 1, to - from + 1, NonmemberDay);
    }
  };

  explicit ReportingSchool(TestDistrict::Login login = TestDistrict::HighSchool) : district(login) {
    StateSelector = State;
    DistrictNumber = 1234;
    DistrictNumberText = StateDistrictNumberText = "1234";
    DistrictNameText = "St. Ansgar Community Schools";
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    Date_SetSchoolYear(2017);
    TestDatabase_Open();
    makeTables();
    {
      const OtherTables ofDistrict(2017, 0);
      TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
    }
    BuildPopupMenus();
    DayNames days;
    for (int day = 0; day < lastDay; ++day) days[day] = date(8, 21 + day / 5 * 7 + day % 5, 2017);
    EXPECT_EQ(SqlWriteAll_DayNames(errors, days), 0);
    school.YearCapture = lastDay;
    staff.TeacherNames[7] = "Berg, T.";
    staff.TeacherDemographics[7] = {"Tom", "Berg", "300007"};
    grades[gradeA] = {"A ", 4, true, true, 5, 3};
    grades[gradeF] = {"F ", 0, false, true};
    grades[gradeW] = {"W "};
    storeSchool();
    fs::create_directories(folder);
  }
  ~ReportingSchool() override {
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);
    sqlFault = {};
    fs::remove_all(folder);
    StateSelector = Minnesota;
    DistrictNumber = 0;
    DistrictNumberText = StateDistrictNumberText = DistrictNameText = "";
    SessionPrivileges = {};
    MemList_Set({});
  }

  static void makeTables(std::string_view only = "") {
    constexpr const char* needed[] = {"Students",   "Contact",    "_Att",        "DayNames", "Course",
                                      "Schedule",   "Enroll",     "Removals",    "Incident", "Sims",
                                      "Programs",   "Sequence",   "Teachers",    "Rooms",    "Scores",
                                      "SchoolData", "SpecialAtt", "GradeValues", "Carnegie"};
    for (const TableCore* table : AllTables()) {
      const auto has = [&](std::string_view part) { return table->name().find(part) != std::string::npos; };
      if (has(only) && (std::ranges::any_of(needed, has) || table->name().ends_with("StudentLunch")))
        TestDatabase_Make({&table->tableName()});
    }
  }

  void storeSchool() {
    EXPECT_EQ(SqlWriteAll_SysInfo_SchoolData(errors, school), 0);
    EXPECT_EQ(SqlWriteAll_SysInfo_Teachers(errors, staff), 0);
    EXPECT_EQ(SqlWriteAll_SysInfo_GradeValues(errors, grades), 0);
  }

  // Course 45 runs all year. Teacher 7 has its section 1 in semester 1 and section 2 in semester 2.
  void storeCourse(const char* name, const char* sced, const std::function<void(NewCoursesStruct&)>& change = {}) {
    std::vector<NewCoursesStruct> courses(CourseCount);
    NewCoursesStruct& course = courses[45] = {.StoredName = name,
                                              .Weight = 1,
                                              .GradCreditVal = 4,
                                              .GpaVal = 5,
                                              .IsReportCard = true,
                                              .IsTermGrade = true,
                                              .CourseTermType = Term::Year,
                                              .ScedCode = sced};
    course.Sections[0] = {.IsInUse = true, .SectionID = 1, .TermCode = Term::Sem1, .Period = 1, .Teacher = 7};
    course.Sections[1] = {.IsInUse = true, .SectionID = 2, .TermCode = Term::Sem2, .Period = 1, .Teacher = 7};
    if (change) change(course);
    TestDatabase_Make({&names::Courses});
    EXPECT_EQ(SqlDefaultConnection.run(errors, "INSERT INTO " + SqlName(names::Courses) + " (CourseNum) VALUES (45)"),
              0);
    EXPECT_EQ(SqlWriteAll_Courses(errors, courses), 0);
    EXPECT_EQ(SqlWriteAll_CourseSections(errors, courses), 0);
  }

  static Seconds1904 date(int month, int day, int year) {
    return Date_RecordToSeconds(
        {static_cast<std::int16_t>(year), static_cast<std::int16_t>(month), static_cast<std::int16_t>(day)});
  }

  static Pupil pupil(int number, const char* lastName = "Olson", int grade = 9) {
    Pupil made{TestStudent(number, lastName, grade)};
    made.FirstName = "Ann";
    made.MiddleName = "Marie";
    made.Gender = 'F';
    made.GeneralStateID = Fmt("90000000%02d", number);
    made.BirthYear = 2004;
    made.BirthMonth = 1;
    made.BirthDate = 9;
    made.County = 49;
    made.Homeroom = 7;
    made.general.BuildingNumber = 109;
    made.general.ResidentDistrict = made.general.AttendingDistrict = 1234;
    made.personal.EthnicityWhite = 2;
    made.personal.EntryDateDistrict = date(8, 15, 2016);
    return made;
  }

  static void store(const Pupil& made) {
    if (const auto stranger = TestStranger(made)) store(*stranger);
    const int number = made.StudentID;
    TestStudent_Store(made);
    EXPECT_TRUE(
        WriteStudentRecord_GeneralData(number, made.general) && WriteStudentContactRef(made.StuRefNum, made.personal) &&
        WriteAttendanceRecord(number, made.attendance) && WriteStudentRecord_ScheduleGrades(number, made.grades) &&
        WriteStudentRecord_EnrollHist(number, made.stays) &&
        WriteStudentLunchRecord(made.StuRefNum, {.LunchStatus = made.lunch}));
  }

  static StudentsRow stored(int number) {
    SqlErrorList e;
    StudentsRow row;
    EXPECT_EQ(SqlFetchOneStudent_Whole(e, row, number, false), 0);
    return row;
  }

  // Each failure of the command is reported once and ends its transaction. `succeeds` scripts what follows its commit.
  void failEachStatement(const std::function<void()>& command, const std::function<void()>& succeeds,
                         const std::function<void(int n)>& isAsBefore) {
    const auto run = [&] {
      bool committed = false;
      sqlFault = [&, fault = sqlFault](std::string_view text) {
        if (fault(text)) return true;
        if (text.starts_with("COMMIT") && !std::exchange(committed, true)) succeeds();
        return false;
      };
      command();
      sqlFault = {};
      EXPECT_FALSE(SqlDefaultConnection.inTransaction);
      return committed;
    };
    SqlFault_EachStatementTold(ui, run, isAsBefore);
  }

  std::string path(const char* name = "file") const { return (folder / name).string(); }
  UiScript& chooseFile(const char* name = "file") { return ui.system("file", path(name)); }
  void writeFile(std::string_view bytes, const char* name = "file") const {
    EXPECT_EQ(File_Replace(path(name), bytes), noErr);
  }
  std::string file(const char* name = "file") const {
    std::string bytes;
    return File_ReadAll(path(name), bytes) == noErr ? bytes : "missing";
  }
  // With "|" instead of tabs, and without CR LF.
  std::vector<std::string> lines() const {
    std::string bytes = file();
    std::ranges::replace(bytes, '\t', '|');
    std::vector<std::string> found = Str_Split(bytes, '\n');
    EXPECT_EQ(found.back(), "");
    found.pop_back();
    for (std::string& line : found) {
      EXPECT_TRUE(line.ends_with('\r'));
      line.pop_back();
    }
    return found;
  }

  FixedClock clock{{2018, 3, 27, 14, 25, 9}};
  TestDistrict district;
  SchoolDataRecord school;
  TeacherRoomTables staff;
  GradeValueTable grades{};
  SqlErrorList errors;
  UiScript ui;
  const fs::path folder = fs::path(std::getenv("QEL_TEST_FOLDER")) / Fmt("state%d", getpid());
};
