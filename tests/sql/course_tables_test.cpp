#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "sql/other_tables.h"
#include "sql/queries.h"
#include "sql/table.h"
#include "sql/tables/Sql_Courses.h"
#include "sql/tables/Sql_ScheduleGrades.h"
#include "sql/tables/schedule_totals.h"
#include "support/database.h"

namespace {
class CourseTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Courses, &names::CourseSections, &names::StarCodes, &names::PerkinsCodes,
                       &names::ScheduleGrades, &names::ScheduleGradesOther});
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  std::vector<NewCoursesStruct> ReadCourses() {
    std::vector<NewCoursesStruct> read(600);
    EXPECT_EQ(SqlFetchAll_Courses(e, read), 0) << e.message;
    EXPECT_EQ(SqlFetchAll_CourseSections(e, read), 0) << e.message;
    return read;
  }
  StuSchedGradesRec ReadStudent(std::uint32_t ref) {
    StuSchedGradesRec read;
    read.earned = 9;
    read.slots[59].course = 9;
    EXPECT_EQ(SqlFetchOneStudent_ScheduleGrades(e, read, 0, ref), 0) << e.message;
    return read;
  }
  SqlErrorList e;
};

TEST_F(CourseTablesTest, ChangesCoursesThatHaveARowAndReplacesAllSections) {
  Run("INSERT INTO `000_1718_Courses` (CourseNum,CourseName) VALUES (0,'none'),(12,'ALGEBRA "
      "I#2'),(599,'LAST'),(600,'x')");
  Run("INSERT INTO `000_1718_CourseSections` (CourseNum,SectionID,IsInUse) VALUES "
      "(12,0,1),(12,61,1),(12,257,1),(600,1,1),(77,60,1)");
  auto courses = ReadCourses();
  EXPECT_EQ(courses[0], NewCoursesStruct{});
  EXPECT_EQ(courses[12].CourseName, "ALGEBRA I#2");
  EXPECT_EQ(courses[12].Sections, NewCoursesStruct{}.Sections);
  EXPECT_TRUE(courses[77].Sections[59].IsInUse);  // a section of a course without a row

  courses[12].CourseName = "ALGEBRA I";  // as the course table shows it
  courses[12].GpaVal = 255;
  courses[12].FTE = -1;
  courses[12].Sections[2] = {
      .IsInUse = true, .SectionID = 3, .DaysMet = 0xFFFF, .ClassroomType = 'S', .AdditionalTeacher3 = 200};
  courses[12].Sections[3].SectionID = 4;  // not in use
  courses[13].StoredName = "NO ROW";
  const auto before = ReadCourses();
  SqlFault_EachStatement([&] { return SqlWriteAll_Courses(e, std::span(courses).first(14)) == 0; },
                         [&](int) { EXPECT_EQ(ReadCourses(), before); });
  SqlFault_EachStatement([&] { return SqlWriteAll_CourseSections(e, courses) == 0; },
                         [&](int) { EXPECT_TRUE(ReadCourses()[77].Sections[59].IsInUse); });
  courses[12].CourseName = "ALGEBRA I#2";
  courses[12].Sections[3] = {};
  courses[13] = {};
  EXPECT_EQ(ReadCourses(), courses);

  std::vector<NewCoursesStruct> namesOnly(100);
  ASSERT_EQ(SqlFetchNames_Courses(e, namesOnly), 0);
  EXPECT_EQ(namesOnly[12], (NewCoursesStruct{.CourseName = "ALGEBRA I#2", .StoredName = "ALGEBRA I#2"}));
}

TEST_F(CourseTablesTest, ReadsAndWritesADatabaseWithoutTheNewestColumn) {
  Run("ALTER TABLE `000_1718_Courses` DROP COLUMN AltEdProgram");
  Run("INSERT INTO `000_1718_Courses` (CourseNum) VALUES (1)");
  ASSERT_EQ(TableOf(names::Courses)->addColumns(e), 0) << e.message;
  auto courses = ReadCourses();
  courses[1].AltEdProgram = 7;
  ASSERT_EQ(SqlWriteAll_Courses(e, courses), 0) << e.message;
  const OtherTables there(2017, 0);
  sqlFault = [n = 0](std::string_view) mutable { return n++ == 0; };  // fails the check whether the column exists
  EXPECT_EQ(ReadCourses()[1].AltEdProgram, 7);
  sqlFault = {};
}

TEST_F(CourseTablesTest, StoresOnlyCoursesThatHaveAStateCode) {
  auto star = std::make_unique<StarCodeTable>(), starRead = std::make_unique<StarCodeTable>();
  auto perkins = std::make_unique<PerkinsCodeTable>(), perkinsRead = std::make_unique<PerkinsCodeTable>();
  (*star)[599] = 2'000'000'000;
  (*perkins)[5] = 200u << 24;
  (*perkins)[6] = 99u << 24 | 999'999;
  ASSERT_EQ(SqlWriteAll_StarCodes(e, *star), 0) << e.message;
  ASSERT_EQ(SqlWriteAll_PerkinsCodes(e, *perkins), 0) << e.message;
  Run("INSERT INTO `1718_StarCodes` VALUES (600,5),(-1,5)");
  starRead->fill(1);
  ASSERT_EQ(SqlFetchAll_StarCodes(e, *starRead), 0);
  ASSERT_EQ(SqlFetchAll_PerkinsCodes(e, *perkinsRead), 0);
  EXPECT_EQ(*starRead, *star);
  EXPECT_EQ(*perkinsRead, *perkins);
}

constexpr std::uint32_t ann = 4'000'000'000, bob = 7;
const StuSchedGradesRec annsYear = [] {
  StuSchedGradesRec r{.earned = 12.5f, .attempted = 13, .gradePoints = 43.75f, .prevNumRaisedGrades = -1};
  r.slots[0] = {.course = 300,
                .section = 60,
                .sectionLock = 'c',
                .first = {.subTerm = {1, 2, 3, 4}, .exam = 200, .comment = {5, 6, 7, 8}}};
  r.slots[1] = {
      .course = 120,
      .midterm = {.subTerm = {9, 10, 11, 12}, .exam = 1, .term = 2, .year = 255, .comment = {13, 14, 15, 16}}};
  r.slots[4] = {.course = 500, .first = {.term = 17, .year = 18}};
  r.slots[5].section = 9;  // no course: not stored
  return r;
}();

TEST_F(CourseTablesTest, OneStudentReadsByCourseAndAllStudentsBySlot) {
  ASSERT_EQ(SqlWriteStudent_ScheduleGrades(e, ann, annsYear), 0) << e.message;
  ASSERT_EQ(SqlSaveStudent_ScheduleGradesOther(e, ann, annsYear), 0) << e.message;
  ASSERT_EQ(SqlSaveStudent_ScheduleGradesOther(e, ann, annsYear), 0) << e.message;
  Run("INSERT INTO `1718_ScheduleGrades` (StuRefNum,RecordNum,Courses,Exam) VALUES "
      "(7,61,1,NULL),(7,60,2,NULL),(7,0,3,0)");

  StuSchedGradesRec sorted = annsYear;
  sorted.slots = {annsYear.slots[1], annsYear.slots[0], annsYear.slots[4]};
  EXPECT_EQ(ReadStudent(ann), sorted);
  EXPECT_EQ(ReadStudent(bob).slots[2].course, 3);

  SchedGradesByStuRefNum all;
  ASSERT_EQ(LoadFileIntoMem_ScheduleGrades(e, all), 0) << e.message;
  StuSchedGradesRec placed = annsYear;
  placed.slots[5] = {};
  EXPECT_EQ(all.size(), 2u);
  EXPECT_EQ(all[ann], placed);
  EXPECT_EQ(all[bob].slots[59].course, 2);
  TestDatabase_Make({&names::ScheduleGrades, &names::ScheduleGradesOther});
  ASSERT_EQ(SqlInsertStudents_ScheduleGrades(e, all), 0) << e.message;
  const auto inserted = all;
  ASSERT_EQ(LoadFileIntoMem_ScheduleGrades(e, all), 0) << e.message;
  EXPECT_EQ(all, inserted);
  ASSERT_EQ(LoadFileIntoMem_ScheduleGrades(e, all, ScheduleColumns::Tally), 0) << e.message;
  EXPECT_EQ(all[ann].slots[0], (ScheduleSlot{.course = 300, .section = 60, .sectionLock = 'c'}));
  EXPECT_EQ(all[ann].earned, 12.5f);
}

TEST_F(CourseTablesTest, KeepsOneRowOfTotalsAStudentAlsoWithoutAKey) {
  Run("ALTER TABLE `1718_ScheduleGradesOther` DROP PRIMARY KEY");
  const ScheduleTotals before[] = {{.StuRefNum = ann, .Earned = 1}};
  const ScheduleTotals after[] = {{.StuRefNum = bob, .Earned = 2}, {.StuRefNum = ann, .Earned = 3}};
  ASSERT_EQ(SqlSave_ScheduleGradesOther(e, before), 0) << e.message;
  ASSERT_EQ(SqlSave_ScheduleGradesOther(e, after), 0) << e.message;
  std::int32_t rows = 0;
  ASSERT_EQ(SqlCountRows(e, names::ScheduleGradesOther, rows), 0);
  EXPECT_EQ(rows, 2);
  EXPECT_EQ(ReadStudent(ann).earned, 3);
  EXPECT_EQ(ReadStudent(bob).earned, 2);
}

TEST_F(CourseTablesTest, KeepsAStudentsSixtyCoursesWhateverFails) {
  StuSchedGradesRec full;
  for (std::int16_t n = 0; auto& slot : full.slots) slot = {.course = ++n, .first = {.exam = 255}};
  ASSERT_EQ(SqlWriteStudent_ScheduleGrades(e, ann, full), 0) << e.message;
  SqlFault_EachStatement([&] { return SqlWriteStudent_ScheduleGrades(e, ann, annsYear) == 0; },
                         [&](int) { EXPECT_EQ(ReadStudent(ann).slots, full.slots); });
  ASSERT_EQ(SqlWriteStudent_ScheduleGrades(e, ann, {}), 0);
  EXPECT_EQ(ReadStudent(ann), StuSchedGradesRec{});
}

TEST_F(CourseTablesTest, LockingOneStudentLeavesTheOthersFree) {
  ASSERT_EQ(SqlWriteStudent_ScheduleGrades(e, ann, annsYear), 0);
  ASSERT_EQ(SqlWriteStudent_ScheduleGrades(e, bob, annsYear), 0);
  Connection other;
  TestDatabase_Open(other);
  other.setLockWait(e, 0);
  const auto change = [&](std::uint32_t ref) {
    return other.run(e, "UPDATE `1718_ScheduleGrades` SET Exam=1 WHERE StuRefNum=?", std::array{Arg(ref)});
  };
  AllOrNothing locking;
  ASSERT_EQ(SqlLockStudent_ScheduleGrades(e, ann), 0);
  EXPECT_EQ(change(bob), 0) << e.message;
  EXPECT_LT(change(ann), 0);
  EXPECT_EQ(locking.commit(e), 0);
  EXPECT_EQ(change(ann), 0) << e.message;
}
}  // namespace
