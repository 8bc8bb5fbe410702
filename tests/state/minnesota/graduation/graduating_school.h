#pragma once
#include "grades/graded_school.h"
#include "sql/tables/Sql_LockTables.h"
#include "students/records/grad_standards.h"

inline Seconds1904 DayOf(int year, int month, int day) {
  return Date_RecordToSeconds(
      {static_cast<std::int16_t>(year), static_cast<std::int16_t>(month), static_cast<std::int16_t>(day)});
}

// Minnesota, 2017-18: Adams is in grade 11, Baker in 10 and Clark in 9, each with their class's graduation year. Adams
// takes Algebra.
class GraduatingSchool : public GradedSchool {
 protected:
  static constexpr std::uint32_t adams = 1001, baker = 1002, clark = 1003;
  static constexpr std::uint8_t makeChanges = 1, readOnly = 2;

  GraduatingSchool() {
    using namespace names;
    TestDatabase_Make({&Standards_Basic, &Standards_High, &Standards_Narratives, &Standards_Courses,
                       &GraduationRequirements, &TestScores});
    for (const TableName* lock : {&Lock_Standards, &Lock_GSY}) {
      run("DROP TABLE IF EXISTS " + SqlName(*lock));
      ok(SqlCreateTable_LockTables(errors, *lock));
    }
    StateSelector = Minnesota;
    StateDistrictNumberText = "0625";
    DistrictTypeText = "01";
    StateSchoolNumberText = "042";
    SessionPrivileges.StateReporting = makeChanges;
    Preferences.HighStandardsIncludeRepeated = false;
    join("Adams", 11, 2019, {}, schedule({graded(Algebra, 0)}));
    join("Baker", 10, 2020);
    join("Clark", 9, 2021);
  }

  void ok(Rc rc) { EXPECT_TRUE(SqlSucceeded(rc)) << errors.message; }

  std::uint32_t join(const char* name, int grade, std::int16_t year,
                     const std::function<void(StudentsRow&)>& change = {}, const StuSchedGradesRec& courses = {}) {
    return StuRefNumOf(enroll(name, grade, courses, [&](StudentsRow& student) {
      student.MarssAlternateID = Fmt("062500000%d", student.StuRefNum);
      student.GradStandardYear = year;
      if (change) change(student);
    }));
  }
  static void notReported(StudentsRow& student) { student.IsLeftOutOfStateReports = true; }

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

  void lockAtAnotherDesk() { run("UPDATE " + SqlName(names::Lock_Standards) + " SET IsLocked=1,Application='ONLINE'"); }

  std::string bytes() const {
    std::string text;
    EXPECT_EQ(File_ReadAll(file, text), noErr);
    return text;
  }
};
