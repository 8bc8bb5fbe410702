#pragma once
#include <gmock/gmock.h>

#include "session/built_in_menus.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/locks.h"
#include "sql/tables/Sql_LockTables.h"
#include "students/grad_standards.h"
#include "support/database.h"
#include "support/district.h"
#include "support/students.h"
#include "support/ui_script.h"

inline Seconds1904 DayOf(int year, int month, int day) {
  return Date_RecordToSeconds(
      {static_cast<std::int16_t>(year), static_cast<std::int16_t>(month), static_cast<std::int16_t>(day)});
}

// A high school of Minnesota in 2017-18: Adams in grade 11, Baker in 10 and Clark in 9, each with the year of the
// class.
class GraduatingSchool : public testing::Test {
 protected:
  static constexpr std::uint32_t adams = 1, baker = 2, clark = 3;
  static constexpr std::uint8_t makeChanges = 1, readOnly = 2;

  GraduatingSchool() {
    using namespace names;
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Make({&Students, &Standards_Basic, &Standards_High, &Standards_Narratives, &Standards_Courses,
                       &GraduationRequirements, &TestScores, &Lock_Standards, &Lock_GSY});
    for (const TableName* lock : {&Lock_Standards, &Lock_GSY}) {
      run("DROP TABLE " + SqlName(*lock));
      ok(SqlCreateTable_LockTables(errors, *lock));
    }
    StateSelector = Minnesota;
    StateDistrictNumberText = "0625";
    DistrictTypeText = "01";
    StateSchoolNumberText = "042";
    SessionPrivileges.StateReporting = makeChanges;
    StudentGradeChoice = AllGrades;
    EditStudentPosition = 1;
    MemList_Set({});
    enroll(adams, "Adams", 11, 2019);
    enroll(baker, "Baker", 10, 2020);
    enroll(clark, "Clark", 9, 2021);
  }
  ~GraduatingSchool() override {
    SessionPrivileges = {};
    MemList_Set({});
  }

  void ok(Rc rc) { EXPECT_TRUE(SqlSucceeded(rc)) << errors.message; }
  void run(const std::string& statement) { ok(SqlDefaultConnection.run(errors, statement)); }

  void enroll(int number, const char* name, int grade, int year,
              const std::function<void(StudentSummaryRecord&)>& change = {}) {
    StudentSummaryRecord student = TestStudent(number, name, grade);
    student.MarssAlternateID = Fmt("062500000000%d", number);
    if (change) change(student);
    TestStudent_Store(student);
    ok(SqlSetStudentGSY_Standards_Basic(errors, student.StuRefNum, year));
  }

  static StandardsBasicRow bst(std::uint32_t student, char test, int result, Seconds1904 date = DayOf(2018, 3, 1)) {
    return {student, BstRecord, test, static_cast<std::uint8_t>(result), date, 725, 0, 0, "GRAD"};
  }
  static StandardsBasicRow mca(std::uint32_t student, char test, std::int16_t grade, const char* level) {
    const auto code = static_cast<std::int16_t>(*TextToMcaLevel(level));
    return {student, McaRecord, test, 7, DayOf(2017, 4, 12), 1150, grade, code, "MCA-III"};
  }
  static StandardsHighRow high(std::uint32_t student, const char* standard, int result,
                               Seconds1904 date = DayOf(2017, 5, 2)) {
    return {student, standard, static_cast<std::uint8_t>(result), date, 0, "", "", "", 'R', 'Y'};
  }
  void store(const std::vector<StandardsBasicRow>& rows) { ok(SqlInsert_Standards_Basic(errors, rows)); }
  void store(const std::vector<StandardsHighRow>& rows) { ok(SqlInsert_Standards_High(errors, rows)); }

  static std::vector<StandardsBasicRow> testsOf(std::uint32_t student, int type) {
    return ReadGradStandardsRecord(student, type).value();
  }
  std::vector<StandardsHighRow> standardsOf(std::uint32_t student) {
    std::vector<StandardsHighRow> rows;
    ok(SqlFetchByStuRefNum_Standards_High(errors, student, rows));
    return rows;
  }

  void lockAtAnotherDesk() { run("UPDATE " + SqlName(names::Lock_Standards) + " SET IsLocked=1"); }

  TestDistrict district;
  SqlErrorList errors;
};
