#pragma once
// A building with a small curriculum, for the tests of standards and benchmarks.
#include <gmock/gmock.h>

#include "platform/files.h"
#include "session/built_in_menus.h"
#include "session/course_table.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/queries.h"
#include "sql/tables/Sql_LockTables.h"
#include "standards/sb_results.h"
#include "support/database.h"
#include "support/district.h"
#include "support/fixed_clock.h"
#include "support/students.h"
#include "support/ui_script.h"

class StandardsSchool : public testing::Test {
 protected:
  using Lines = std::vector<std::string>;
  using enum SBKind;

  static constexpr const char* Refused = "The server refused the statement.";

  StandardsSchool() {
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Make({&names::Courses, &names::CourseSections, &names::LockStatus, &names::Students});
    SqlExecDefault(errors, "DROP TABLE IF EXISTS " + SqlName(names::Lock_Standards));
    EXPECT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, names::Lock_Standards)));
    for (TableName* table : AllTableNames())
      if (std::string_view(table->base()).starts_with("SB_")) TestDatabase_Make({table});
    SessionPrivileges.StandardsAndBenchmarks = 1;
    define(SubjectArea, {{{"MA"}, "Mathematics"}, {{"O'B"}, "Art (visual)"}});
    define(BenchmarkGroup, {{{.group = "EL"}, "Elementary"}});
    define(Standard, {{{"MA", "S1"}, "Numbers"}, {{"MA", "S2"}, "Shapes"}});
    define(StandardInstance, {{ofStandard("G007"), "Fractions"}, {ofStandard("C012"), "Powers"}});
    define(Benchmark, {{{"MA", "S1", "EL", "B1"}, "Adds"}, {{"MA", "S1", "EL", "B2"}, "Divides"}});
    define(BenchmarkInstance, {{ofBenchmark("G007"), "Decimals"}});
    define(BenchmarkInstance, {{ofBenchmark("G007", "B2"), "By tens"}});
    define(ResultDef, {symbol("F", "Beginning", 0), symbol("A", "Exceeds", 90), symbol("B", "Meets", 80)});
    nameCourse(12, "ALGEBRA");
    MemList_Set({});
    enroll("Vang", 7);
    enroll("Adams", 8);
  }
  ~StandardsSchool() override { MemList_Set({}); }

  static SBKey ofStandard(const char* instance) { return {.area = "MA", .standard = "S1", .instance = instance}; }
  static SBKey ofBenchmark(const char* instance, const char* id = "B1") { return {"MA", "S1", "EL", id, instance}; }
  static SBDefinition symbol(const char* id, const char* name, int cutoff) {
    return {.key = {.area = "MA", .symbol = id}, .text = name, .cutoff = static_cast<std::int16_t>(cutoff)};
  }
  void define(SBKind kind, const std::vector<SBDefinition>& family) {
    EXPECT_TRUE(SqlSucceeded(SqlWriteByParent_SB(errors, kind, family.front().key, family))) << errors.message;
  }
  void nameCourse(int number, const char* name) {
    EXPECT_TRUE(SqlSucceeded(
        SqlExecDefault(errors, "INSERT INTO " + SqlName(names::Courses) + " (CourseNum,CourseName) VALUES (?,?)",
                       std::array{Arg(number), Arg(name)})));
  }

  // Student n has the number 100 + n and the StuRefNum n.
  void enroll(const char* lastName, int grade, bool active = true) {
    const int n = ++enrolled_;
    StudentSummaryRecord student{100 + n, static_cast<std::uint32_t>(n), lastName, "Jo"};
    student.Grade = static_cast<std::uint8_t>(grade);
    student.DbBuildingNumber = 5;
    student.IsInUse = true;
    student.IsMember = active;
    student.BirthYear = 2008;
    student.BirthMonth = 3;
    student.BirthDate = 5;
    EXPECT_TRUE(WriteStudentRecord_Summary(n, student));
    if (const auto stranger = TestStranger(student))
      EXPECT_TRUE(WriteStudentRecord_Summary(StrangersNumber, *stranger));
  }

  static Seconds1904 october(int day) { return Date_RecordToSeconds({2017, 10, static_cast<std::int16_t>(day)}); }
  // The mark is a symbol, or tenths of a percent.
  static SBResult result(std::uint32_t student, SBKey key, const std::string& mark, int day = 2) {
    const bool calculated = Str_IsDigits(mark);
    if (!calculated) key.symbol = mark;
    return {.key = key,
            .teacher = "Olson, A",
            .term = "S1",
            .percent = static_cast<std::int16_t>(Num_FromText(mark)),
            .gradeLevel = 7,
            .year = 17,
            .date = october(day),
            .stuRefNum = student,
            .calculated = calculated,
            .standard = key.benchmark.empty()};
  }
  void store(const std::vector<SBResult>& results) {
    EXPECT_TRUE(SqlSucceeded(SqlInsertResults_SB(errors, results))) << errors.message;
  }
  static std::vector<SBResult> resultsOf(std::uint32_t student) { return ReadStudentSBResults(student).value(); }
  static Lines stored(SBKind kind, const SBKey& parent = {}) {
    const SBDefinitions definitions = LoadSBDefinitions().value();
    Lines titles;
    for (const SBDefinition& each : definitions.list(kind, parent)) titles.push_back(definitions.title(kind, each.key));
    return titles;
  }

  // Steps in the preview.
  UiScript& print() { return ui.system("print", "all").click(OK); }
  UiScript& askForFile() { return ui.system("print", "text").system("file", file.string()); }
  Lines page(std::size_t n) const { return {ui.printed.at(n).begin() + 1, ui.printed.at(n).end()}; }
  static std::string textOf(const fs::path& path) {
    std::string text;
    EXPECT_EQ(File_ReadAll(path, text), noErr);
    return text;
  }

  const TestDistrict district;
  const FixedClock clock{{2017, 12, 26, 9}};
  const fs::path file = fs::temp_directory_path() / "standards.txt";
  SqlErrorList errors;
  UiScript ui;

 private:
  int enrolled_ = 0;
};
