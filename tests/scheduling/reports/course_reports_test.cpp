#include "scheduled_school.h"
#include "scheduling/course_list/course_data_list.h"
#include "scheduling/course_list/directory_files.h"
#include "scheduling/loads/course_tally.h"
#include "scheduling/loads/load_print.h"
#include "scheduling/loads/utilization.h"

using testing::HasSubstr;

namespace {
using CourseReports = ScheduledSchool;
constexpr ItemId split = 1001, byName = 2402;

TEST_F(CourseReports, ListInEveryLayout) {
  const struct {
    ItemId layout;
    int state;
    const char* row;
  } cases[] = {{2401, Minnesota, "12 | MATH I#2"},
               {2402, SouthDakota, "599 | ZOOLOGY"},
               {2402, Iowa, "20 | ART | 60 | Sem 2 | 2 | Cole"},
               {2403, Minnesota, "12 | MATH I#2 | Yr S1 | 1 | 2/2 | 1.3.5. | Berg | 101 | 25"},
               {2403, Minnesota, "20 | ART | Sem 1 | - | 0/2 | ...... | BL: 2"},
               {2404, Minnesota, "20 | ART | Sem 2 | 2 | S2 | ..23 | 123456 | Cole | Studio"},
               {2405, Minnesota, "12 | MATH I#2 | 1.000 | Ex | Sm | Ex | Sm"},
               {2405, Minnesota, "20 | ART | 0.500 | ---Not set---"}};
  for (const auto& c : cases) {
    StateSelector = c.state;
    ui.printed.clear();
    ui.click(c.layout).click(OK);
    print();
    CourseDataListCommand();
    EXPECT_THAT(page(0), testing::Contains(c.row));
  }
}

TEST_F(CourseReports, DirectoryFilesHoldScheduledSections) {
  StateSelector = SouthDakota;
  for (int n = 0; n < 3; ++n) ui.system("file", file(n).string());
  EXPECT_TRUE(ExportsMenu_CourseDirectory());
  EXPECT_EQ(written(0),
            "Course Num\tCourse Name\tCredit\tDuration\r20\tART\t0.500\tSemester\r12\tMATH I\t1.000\tYear\r"
            "599\tZOOLOGY\t0.250\tQuarter\r");
  EXPECT_THAT(written(1), HasSubstr("Room Name\tDuration\r"
                                    "02060\t20\tART\t0.500\tSem 2\t2\t123456\t2\tCole\t2\tStudio\tSemester\r"
                                    "01201\t12\tMATH I\t1.000\tSem 1\t1\t1 3 5 \t1\tBerg\t1\t101\tYear\r"));
  EXPECT_EQ(written(2), "Teacher Num\tSection ID\r2\t02060\r1\t01201\r0\t01202\r1\t01203\r");

  ui.system("file", file(0).string()).system("file", "");
  EXPECT_FALSE(ExportsMenu_CourseDirectory());
}

TEST_F(CourseReports, DirectoryFilesOfTheListHaveTheStatesColumns) {
  ui.click(OK);
  askForFiles(3).answer("successfully exported");
  CourseDataListCommand();
  EXPECT_THAT(written(0),
              HasSubstr("Alternate Course ID\r12\tMATH I#2\t1.000\tYear\t\t\tNot Specified\tNone addressed\t1\t1\t\t\t"
                        "0.000\t \t \t \t \t0\t0\t0\t0-Not Applicable\tNot Applicable\t\r"));
  EXPECT_THAT(written(1), HasSubstr("\t101\tClassroom\tN\t0\t0\tYear\r"));

  StateSelector = Wisconsin;
  ui.click(OK);
  askForFiles(3).answer("successfully exported");
  CourseDataListCommand();
  EXPECT_THAT(written(0), HasSubstr("\r12\tMATH I#2\t1.000\tYear\t\t\tNA\tM\tWL\t \t0.000\t\r"));
}

TEST_F(CourseReports, TallyKeepsForcedRequestsApart) {
  for (int n = 0; n < 2; ++n) enroll("More", 9, 'M', {{Algebra}, {Art}, {Art}, {Zoology, 0, 'c'}});
  ui.click(split).click(OK);
  askForFiles();
  CourseTallyCommand();
  EXPECT_EQ(written(),
            "Crs #\tCourse Name\tGr 9 F\tGr 9 M\tGr 10 F\tGr 10 M\tTotal F\tTotal M\tTotal\t# of Sections\t"
            "Average Section Size\tTerms\r"
            "12\tMATH I\t1\t2\t0\t0\t1\t2\t3\t2/1\t2\tYear\r"
            "12\tMATH I\t0\t0\t0\t1\t0\t1\t1\t2\t0\tSem 1 forced\r"
            "12\tMATH I\t0\t0\t0\t1\t0\t1\t1\t1\t1\tSem 2 forced\r"
            "20\tART\t1\t4\t0\t1\t1\t5\t6\t2\t3\tSem 2 \r"
            "599\tZOOLOGY\t1\t0\t0\t0\t1\t0\t1\t0\t-\tNone\r");
}

TEST_F(CourseReports, LoadsCountSeatsByPeriod) {
  ui.click(2404).click(byName).click(OK);
  askForFiles();
  LoadPrintCommand();
  EXPECT_EQ(written(),
            "Student count in each class period Sem 2.\t\tGrade levels\t0\tthrough\t12.\r"
            "Number\tName\tUnsched\tPeriod 0\tPeriod 1\tPeriod 2\tPeriod 3\tMale\tFemale\tTotal\tTerm\r"
            "20\tART\t1\t\t\t1\t\t1\t0\t1\tSem 2\r"
            "12\tMATH I\t0\t\t2\t\t\t1\t1\t2\tSem 2\r"
            "\rStudent weighted load in each class period for Sem 2.\r\tPeriod 0\tPeriod 1\tPeriod 2\tPeriod 3\t\r"
            "Grade 9\t\t1\t\t\t\rGrade 10\t\t1\t1\t\t\r");

  ui.click(split).click(OK);
  print();
  LoadPrintCommand();
  EXPECT_EQ(page(0).back(), "12 | MATH I | . | . | 1/1 | . | . | 1/1 | 2 | Sem 1");  // each fills half a seat: no chart
}

TEST_F(CourseReports, TimetablesShowSectionsWithStudents) {
  ui.pick(2701, "Trimesters").click(2402).click(OK);
  askForFiles();
  RoomUtilizationCommand();
  EXPECT_EQ(written(),
            "Teacher Name\t 1\t 2\t 3\t\r101\tMATH I Berg 135  2\t\t\t\r101\tMATH I Berg 123456  2\t\t\t\r"
            "Studio\t\tART Cole 123456  1\t\t\r");

  LastPeriodNumber = 0;
  ui.click(OK);
  print();
  TeacherUtilizationCommand();
  EXPECT_EQ(page(0).back(), "Berg");

  LastPeriodNumber = 9;
  allCourses[Algebra].Sections[0].Period = 0;  // ten columns
  allCourses[Algebra].StoredName = "ENGLISH 11";
  ASSERT_TRUE(WriteCourseData());
  ui.click(OK);
  print();
  TeacherUtilizationCommand();
  EXPECT_THAT(page(1), testing::Contains(HasSubstr("ENGLISH 11")));
}
}  // namespace
