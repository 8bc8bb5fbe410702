#pragma once
// A building with a calendar of ten days from Tuesday 09/05/17, for the tests of attendance reports.
#include <gmock/gmock.h>

#include "attendance/reports/report_options.h"
#include "platform/files.h"
#include "session/built_in_menus.h"
#include "session/student_index.h"
#include "sql/tables/Sql_Contacts.h"
#include "support/database.h"
#include "support/district.h"
#include "support/students.h"
#include "support/ui_script.h"

class AttendanceSchool : public testing::Test {
 protected:
  using Lines = std::vector<std::string>;
  using DayCodes = std::vector<std::pair<int, std::uint8_t>>;  // by day number

  AttendanceSchool() {
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Make({&names::Attendance, &names::AttCodes, &names::AttLastLocation, &names::DayNames,
                       &names::Contacts, &names::StuContactRef, &names::StuContactRefOther, &names::EnrollmentHistoryV3,
                       &names::Students});
    for (const int building : {0, 12, 5}) {  // the open one last
      RegisterSysInfoTables(building, CurrentSchoolYear);
      TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
      for (TableName* table : AllTableNames())
        if (std::string_view(table->base()).starts_with("SysInfo_SpecialAtt")) TestDatabase_Make({table});
    }
    for (int day = 0; day < 10; ++day)
      days[day] = Date_RecordToSeconds({.year = 2017, .month = 9, .day = 5}) + day * 86400;
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_DayNames(errors, days)));
    MemList_Set({});
    SortByGradeChoice = false;
    StateSelector = Minnesota;
  }
  ~AttendanceSchool() override {
    MemList_Set({});
    StateSelector = Minnesota;
  }

  // Student n has the number 100 + n and the StuRefNum n.
  void enroll(StudentSummaryRecord student, const DayCodes& codes = {}, AttendanceRec record = {}) {
    for (const auto& [day, code] : codes) record.AttendanceValue[day - 1] = code;
    if (const auto stranger = TestStranger(student)) store(*stranger, record);
    student.IsInUse = true;
    student.StuRefNum = ++enrolled_;
    student.StudentID = 100 + enrolled_;
    store(student, record);
  }

  static StudentSummaryRecord student(const char* lastName, int grade, char sex = 'F') {
    StudentSummaryRecord made;
    made.LastName = lastName;
    made.FirstName = "Jo";
    made.Grade = static_cast<std::uint8_t>(grade);
    made.Gender = sex;
    made.IsMember = true;
    made.DbBuildingNumber = 5;
    return made;
  }

  void givePrimaryContacts(std::uint32_t stuRefNum, const std::vector<ContactRecord>& contacts) {
    StudentContactRef links{.StuRefNum = stuRefNum};
    for (int slot = 0; const ContactRecord& contact : contacts)
      links.Slots[slot++] = {contact.FamRefNum, true, true, true, 1};
    EXPECT_TRUE(SqlSucceeded(SqlInsert_Contacts(errors, contacts)));
    EXPECT_TRUE(SqlSucceeded(SqlSave_StudentContactRef(errors, links)));
  }

  void specialDay(int day, int grade, SpecialDayCode code) {
    SpecialDaysGrid grid = CurrentAdminInfo->SpecialDaysGrid;
    grid[day - 1][GradeLevelIndex(student("", grade))] = code;
    EXPECT_TRUE(WriteSpecialAtt(grid));
  }

  // Steps in the preview.
  UiScript& print() { return ui.system("print", "all").click(OK); }
  UiScript& askForFile() { return ui.system("print", "text").system("file", file.string()).click(OK); }

  Lines page(std::size_t n) const {
    return {ui.printed.at(n).begin() + 1, ui.printed.at(n).end()};
  }  // without its first line
  std::string written() const {
    std::string text;
    EXPECT_EQ(File_ReadAll(file, text), noErr);
    return text;
  }

  const TestDistrict district;
  const fs::path file = fs::temp_directory_path() / "attendance report.txt";
  SqlErrorList errors;
  DayNames days{};
  UiScript ui;

 private:
  void store(const StudentSummaryRecord& student, const AttendanceRec& record) {
    EXPECT_TRUE(WriteStudentRecord_Summary(static_cast<int>(student.StuRefNum), student));
    EXPECT_TRUE(SqlSucceeded(SqlWriteStudent_Attendance(errors, student.StuRefNum, record)));
  }

  int enrolled_ = 0;
};
