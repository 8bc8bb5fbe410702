#include "sql/tables/last_year.h"

#include <gtest/gtest.h>

#include "sql/other_tables.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
TEST(LastYearTest, ReadsTheTablesAsTheyWere) {
  SqlErrorList e;
  const auto run = [&](const std::string& statement) {
    ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message;
  };
  TestDatabase_Open();
  TestDatabase_Open(SqlSecondConnection);
  RegisterTableNames(2017);
  {
    const OtherTables lastYear(2016, 5);
    TestDatabase_Make({&names::Students, &names::Courses, &names::CourseSections, &names::ContactLunchTransactions,
                       &names::StuContactRef});
  }
  run("ALTER TABLE `1617_Students` DROP COLUMN GraduationPathway");
  run("ALTER TABLE `005_1617_Courses` DROP COLUMN AltEdProgram");
  run("INSERT INTO `1617_Students` (QELRecordNumber,StuRefNum,BuildingNumber) VALUES (350,7,12)");
  run("INSERT INTO `005_1617_Courses` (CourseNum,CourseName) VALUES (599,'ART')");
  run("INSERT INTO `005_1617_CourseSections` (CourseNum,SectionID,IsInUse) VALUES (599,60,1)");
  run("INSERT INTO `1617_ContactLunchTransactions` (FamRefNum,TransactionDate,Amount) VALUES (9,NOW(),3000)");

  std::vector<StudentSummaryRecord> students;
  std::vector<GeneralStudentRow> general;
  std::vector<FamilyLunchAccount> families;
  std::vector<NewCoursesStruct> courses;
  ASSERT_TRUE(InMem_InitLastYearStudentsMem(2017, students));
  ASSERT_TRUE(InMem_InitLastYearGeneralStudentMem(2017, general));
  ASSERT_TRUE(InMem_InitLastYearFamilyLunchMem(2017, families));
  ASSERT_TRUE(InMem_InitLastYearCoursesMem(2017, 5, courses));
  EXPECT_EQ(students.at(350).StuRefNum, 7u);
  EXPECT_EQ(general.at(350).BuildingNumber, 12);
  EXPECT_EQ(general.at(350).GraduationPathway, 9);
  EXPECT_EQ(families, (std::vector<FamilyLunchAccount>{{9, 3000}}));
  EXPECT_EQ(courses.at(599).CourseName, "ART");
  EXPECT_TRUE(courses[599].Sections[59].IsInUse);

  run("DROP TABLE `005_1617_CourseSections`");
  UiScript ui;
  ui.answer("005_1617_coursesections");
  EXPECT_FALSE(InMem_InitLastYearCoursesMem(2017, 5, courses));
  EXPECT_EQ(courses.at(599).CourseName, "ART");
  EXPECT_EQ(names::CourseSections.text(), "000_1718_CourseSections");
  SqlSecondConnection.close();
}
}  // namespace
