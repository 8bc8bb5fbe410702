#pragma once
// School 042 of district 0625, type 01, in 2017-18. Day 1 is August 28, and every day after it is a school day.
#include <gtest/gtest.h>

#include <algorithm>

#include "platform/files.h"
#include "session/admin_info.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "state/minnesota/marss_records.h"
#include "students/records/attendance_record.h"
#include "students/records/contacts.h"
#include "support/database.h"
#include "support/district.h"
#include "support/students.h"
#include "support/told_faults.h"

class MarssSchool : public testing::Test {
 protected:
  using Lines = std::vector<MarssStatusLine>;
  static constexpr int lastDay = 175, grade9 = 15, grade12 = 18;

  struct Pupil {
    StudentSummaryRecord summary;
    GeneralStudentRow general;
    StudentContactRef personal;
    AttendanceRec attendance;
    Lines lines;
  };

  MarssSchool() {
    StateSelector = Minnesota;
    StateDistrictNumberText = "0625";
    DistrictTypeText = "01";
    StateSchoolNumberText = "042";
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    TestDatabase_Open();
    for (const TableCore* table : AllTables())
      if (isNeeded(table->name())) TestDatabase_Make({&table->tableName()});
    DayNames days;
    for (std::int16_t day = 0; day < SchoolDayCount; ++day)
      days[day] = Date_RecordToSeconds({2017, 8, static_cast<std::int16_t>(28 + day)});
    EXPECT_EQ(SqlWriteAll_DayNames(errors, days), 0);
    schoolData.YearCapture = lastDay;
    schoolData.Lines.fill({0, 0, 175, 5, 390, 42, 'B', 'B'});
    storeSchoolData();
    fs::create_directories(folder);
  }
  ~MarssSchool() override {
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);
    sqlFault = {};
    fs::remove_all(folder);
    DistrictNumber = 0;
    StateDistrictNumberText = DistrictTypeText = StateSchoolNumberText = "";
    SessionPrivileges = {};
    MemList_Set({});
  }

  void run(const std::string& statement) { EXPECT_EQ(SqlDefaultConnection.run(errors, statement), 0); }
  void storeSchoolData() { EXPECT_EQ(SqlWriteAll_SysInfo_SchoolData(errors, schoolData), 0); }

  static MarssStatusLine line(int start, int end, int grade = grade9) {
    return {.ResidentDistrictNumber = 625,
            .TransportingDistNum = 625,
            .PercentEnrolled = 100,
            .StatusStartDate = static_cast<std::int16_t>(start),
            .StatusEndDate = static_cast<std::int16_t>(end),
            .Grade = static_cast<std::uint8_t>(grade),
            .DistrictType = 1,
            .SpecialEdEvalStatus = 1,
            .TransportingDistType = 1};
  }

  // A student without errors.
  static Pupil pupil(int number, const char* lastName, int grade = 9) {
    Pupil made{.summary = TestStudent(number, lastName, grade)};
    made.summary.Gender = 'F';
    made.summary.MarssAlternateID = Fmt("0625%09d", number);
    made.summary.BirthYear = 2003;
    made.summary.BirthMonth = 3;
    made.summary.BirthDate = 7;
    made.general.NativeLanguage = "011";
    made.personal.EthnicityWhite = 2;
    made.lines = {line(1, 0, grade + 6)};
    return made;
  }

  static void store(const Pupil& made) {
    if (const auto stranger = TestStranger(made.summary)) {
      Pupil other = made;
      other.summary = *stranger;
      store(other);
    }
    const int number = made.summary.StudentID;
    SqlErrorList e;
    TestStudent_Store(made.summary);
    EXPECT_TRUE(WriteStudentRecord_GeneralData(number, made.general) &&
                WriteStudentContactRef(made.summary.StuRefNum, made.personal) &&
                WriteAttendanceRecord(number, made.attendance) &&
                SqlWriteStudent_Marss(e, made.summary.StuRefNum, made.lines) == 0);
  }

  static Lines linesOf(int number) {
    Lines lines;
    EXPECT_NE(ReadMarssRecord(number, false, lines), Access::Failed);
    return lines;
  }

  std::string path(const char* name) const { return (folder / name).string(); }
  std::string file(const char* name) const {
    std::string bytes;
    return File_ReadAll(folder / name, bytes) == noErr ? bytes : "missing";
  }
  static std::string blanks(std::size_t count) { return std::string(count, ' '); }

  // Prints from the preview, which then closes.
  UiScript& printPreview() { return ui.system("print", "all").click(OK); }
  std::string printedText() const {
    std::string text;
    for (const auto& page : ui.printed)
      for (const std::string& row : page) text += row + "\n";
    return text;
  }

  TestDistrict district;
  SchoolDataRecord schoolData;
  SqlErrorList errors;
  UiScript ui;
  const fs::path folder = fs::path(std::getenv("QEL_TEST_FOLDER")) / Fmt("marss%d", getpid());

 private:
  static bool isNeeded(const std::string& table) {
    constexpr const char* parts[] = {"Students",        "Contact",     "Att",      "DayNames", "Marss",
                                     "SchoolData",      "Course",      "Schedule", "Staff_",   "Codes",
                                     "Standards_Basic", "GradeValues", "Teachers", "Rooms",    "Scores",
                                     "ReportSettings",  "StudentLunch"};
    return std::ranges::any_of(parts, [&](const char* part) { return table.find(part) != table.npos; });
  }
};
