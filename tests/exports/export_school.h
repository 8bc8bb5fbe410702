#pragma once
// A small high school in Minnesota, with one student of each odd kind.
#include <gmock/gmock.h>

#include "platform/files.h"
#include "session/admin_info.h"
#include "session/built_in_menus.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "support/database.h"
#include "support/district.h"
#include "support/students.h"
#include "support/ui_script.h"

class ExportSchool : public testing::Test {
 protected:
  using Lines = std::vector<std::string>;
  enum : int { Ann = 1, Bo, Cy };  // record and reference numbers
  enum : int { Algebra = 5, Art, Nameless };

  ExportSchool() {
    BuildPopupMenus();
    TestDatabase_Open();
    for (const int building : {0, 5}) {  // the open one last
      RegisterSysInfoTables(building, CurrentSchoolYear);
      for (TableName* table : AllTableNames())
        if (std::string_view(table->base()).starts_with("SysInfo_")) TestDatabase_Make({table});
    }
    TestDatabase_Make({&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther,
                       &names::Courses, &names::CourseSections, &names::ScheduleGrades, &names::ScheduleGradesOther,
                       &names::StudentLunch});
    StateSelector = Minnesota;
    DistrictNumberText = "625";
    DistrictTypeText = "1";
    DistrictNameText = "Elm, ISD";
    DistrictStreetText = "1 Oak";
    DistrictCityLine = "Ely, MN";
    DistrictZipText = "55731";
    SessionPrivileges = {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1};
    PeriodAttendanceInUse = false;
    Preferences = {};
    fs::remove_all(folder);
    fs::create_directories(folder);
    storeStaff();
    storeCourses();
    storeStudents();
  }
  ~ExportSchool() override {
    MemList_Set({});
    StateSelector = Minnesota;
  }

  void stored(Rc rc) { EXPECT_TRUE(SqlSucceeded(rc)) << errors.message; }
  std::string path(const char* name) const { return (folder / name).string(); }

  // Shows tabs as "|".
  Lines linesOf(const char* name, std::string_view lineEnd = "\r\n") const {
    std::string text;
    EXPECT_EQ(File_ReadAll(folder / name, text), noErr) << name;
    std::ranges::replace(text, '\t', '|');
    Lines lines;
    for (std::size_t end; (end = text.find(lineEnd)) != std::string::npos; text.erase(0, end + lineEnd.size()))
      lines.push_back(text.substr(0, end));
    EXPECT_EQ(text, "") << name;
    return lines;
  }

  const TestDistrict district;
  const fs::path folder = fs::temp_directory_path() / "exports";
  SqlErrorList errors;
  UiScript ui;

 private:
  void storeStaff() {
    TeacherRoomTables staff;
    staff.TeacherNames[7] = "Lund, K";
    staff.TeacherLogins[7] = {"klund", "pw\"7"};
    staff.TeacherEmails[7] = "k@elm.example";
    staff.TeacherDemographics[7] = {"Kay", "Lund"};
    staff.RoomNames[2] = "Lab";
    stored(SqlWriteAll_SysInfo_Teachers(errors, staff));
    stored(SqlWriteAll_SysInfo_Rooms(errors, staff));
    GradeValueTable grades;
    grades[2] = {"A ", 4, true, true};
    grades[3] = {"B+", 3, true, true};
    stored(SqlWriteAll_SysInfo_GradeValues(errors, grades));
  }

  void storeCourses() {
    for (const int course : {Algebra, Art, Nameless})
      stored(SqlDefaultConnection.run(
          errors, "INSERT INTO " + SqlName(names::Courses) + " (CourseNum) VALUES (" + std::to_string(course) + ")"));
    std::vector<NewCoursesStruct> courses(CourseCount);
    courses[Algebra] = {.StoredName = "Algebra",
                        .Weight = 1,
                        .GradCreditVal = 4,
                        .GpaVal = 5,
                        .IsTermGrade = true,
                        .BlockLength = 1,
                        .CourseTermType = Term::Sem1};
    courses[Algebra].Sections[2] = {true, 3, Term::Sem1, 3, 1, 7, 2};
    courses[Art] = {.StoredName = "Art", .Weight = 0.5, .CourseTermType = Term::Sem1};
    courses[Art].Sections[0] = {true, 1, Term::Sem2, 1, 1};
    courses[Nameless] = {.StoredName = "X", .CourseTermType = Term::Sem1};
    courses[Nameless].Sections[0] = {true, 1, Term::Sem1, 1, 1};
    stored(SqlWriteAll_Courses(errors, courses));
    stored(SqlWriteAll_CourseSections(errors, courses));
  }

  void storeStudents() {
    MemList_Set({});
    StudentSummaryRecord ann = TestStudent(Ann, "O\"Neil, Jr.", 9), bo = TestStudent(Bo, "Berg", 0),
                         cy = TestStudent(Cy, "Cole", 9);
    ann.FirstName = "Ann";
    ann.MiddleName = "Lee";
    ann.StudentID = 4711;
    ann.GeneralStateID = "71";
    ann.MarssAlternateID = "M1";
    ann.SocialSecurityNumber = "123456789";
    ann.Gender = 'F';
    ann.Homeroom = 7;
    ann.Race = 3;
    ann.LepPart = 1;
    ann.HomeLanguage = 45;
    ann.IsGifted = true;
    ann.BirthYear = 2003;
    ann.BirthMonth = 3;
    ann.BirthDate = 7;
    bo.Gender = cy.Gender = 'M';
    bo.KindergartenGroup = 5;
    cy.IsLeftOutOfStateReports = true;
    cy.GeneralStateID = "73";
    for (const StudentSummaryRecord& student : {ann, bo, cy}) TestStudent_Store(student);
    EXPECT_TRUE(WriteStudentRecord_GeneralData(Ann, {.ResidentDistrict = 625,
                                                     .BuildingNumber = 12,
                                                     .AccountableBuilding = 30,
                                                     .MN_TitleOneParticipation = 'Y',
                                                     .MN_EconomicIndicator = 2,
                                                     .NativeLanguage = "011",
                                                     .IepValue = 1,
                                                     .IsHas504Plan = true}));
    EXPECT_TRUE(WriteStudentRecord_GeneralData(Bo, {.MN_TitleOneParticipation = 'Y', .IepValue = 3}));

    const ContactRecord mother{9,
                               "Mrs.",
                               "Eve",
                               "Neil",
                               "2 Elm\tSt",
                               "Ely",
                               "MN",
                               "55731",
                               "e@home.example",
                               "",
                               {{{10, "555-0100"}, {21, "555-0121"}}}};
    stored(SqlInsert_Contacts(errors, mother));
    StudentContactRef person{.StuRefNum = Ann,
                             .Birthplace = "Duluth",
                             .LastSchoolAttended = "Pine",
                             .EthnicityHispanic = 2,
                             .EthnicityWhite = 2,
                             .Username = "ann",
                             .Password = "pw"};
    person.Slots[1] = {9, true, true, true, 1, "Mother"};
    stored(SqlSave_StudentContactRef(errors, person));
    stored(SqlSave_StudentLunch(errors, Ann, {'R'}));
    stored(SqlSave_StudentLunch(errors, Cy, {'F'}));

    StuSchedGradesRec annTakes{.earned = 2, .attempted = 1, .gradePoints = 4}, othersTake;
    annTakes.slots[0] = {.course = Algebra, .section = 3, .first = {.term = 3}};
    annTakes.slots[1] = {.course = Art};  // a request
    othersTake.slots[0] = {.course = Art, .section = 1};
    stored(SqlInsertStudents_ScheduleGrades(
        errors, {{Ann, annTakes}, {Bo, othersTake}, {Cy, othersTake}, {StrangersNumber, annTakes}}));
  }
};
