#include "scheduling/course_data/prior_year_courses.h"

#include "reports/scheduled_school.h"
#include "sql/other_tables.h"

using testing::ElementsAre;

namespace {
using PriorYearCourses = ScheduledSchool;

TEST_F(PriorYearCourses, FillOnlyWhatIsEmptyInCoursesOfTheSameName) {
  const auto run = [&](const std::string& text) { ASSERT_TRUE(SqlSucceeded(SqlDefaultConnection.run(errors, text))); };
  TestDatabase_Make({&names::DatabaseVersion});
  std::vector<NewCoursesStruct> lastYear = allCourses;
  lastYear[Art].StoredName = "Art";
  lastYear[Art].CourseLevel = 3;
  NewCoursesStruct& algebra = lastYear[Algebra];
  algebra.ScedCode = "02052  ";
  algebra.LongCourseName = "Last year's";
  algebra.CollegeCreditEarned = 2500;
  algebra.SequenceNumber = 17;
  algebra.SequenceLimit = 2;
  algebra.Sections[0].InstructionMinutesPerTerm = 4000;
  {
    const OtherTables there(2016, 5);
    TestDatabase_Make({&names::Courses, &names::CourseSections});
    run("INSERT INTO " + SqlName(names::Courses) + " (CourseNum) VALUES (12),(20)");
    ASSERT_TRUE(SqlSucceeded(SqlWriteAll_Courses(errors, lastYear)));
    ASSERT_TRUE(SqlSucceeded(SqlWriteAll_CourseSections(errors, lastYear)));
  }
  allCourses[Algebra].LongCourseName = "This year's";
  ASSERT_TRUE(WriteCourseData());

  SessionPrivileges.Schedules = 1;
  ui.click(OK).answer("does not have Make Change access");
  ImportCourseDataPriorYear();
  SessionPrivileges.StateReporting = 1;
  run("INSERT INTO DatabaseVersion VALUES (2016,1,0)");
  ui.click(OK).answer("Please update your database to 1.01 for year 2016");
  ImportCourseDataPriorYear();

  run("UPDATE DatabaseVersion SET MinorVersion=1");
  ui.click(OK).answer("the 17-18 course directory", "Yes").answer("did not have an exact match");
  ui.check([&] { EXPECT_THAT(ui.rows(2601), ElementsAre("020 ART")); }).click(OK);
  ui.check([&] {
      EXPECT_THAT(ui.rows(2601), ElementsAre("Number of courses in current year: 1",
                                             "Course records with no exact match: 1", "Updated course records: 1",
                                             "Updated course: 012  MATH I:  StateCourseCode=02052 CollegeCreditEarned="
                                             "2.500 SequenceLimit=2 SectionFieldsUpdated=1"));
    }).click(OK);
  ImportCourseDataPriorYear();
  ASSERT_TRUE(LoadCourseData());
  EXPECT_EQ(allCourses[Algebra].LongCourseName, "This year's");
  EXPECT_EQ(allCourses[Algebra].Sections[0].InstructionMinutesPerTerm, 4000);
  EXPECT_EQ(allCourses[Art].CourseLevel, 0);
}
}  // namespace
