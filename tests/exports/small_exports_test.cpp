#include "export_school.h"
#include "exports/course_disaggregation.h"
#include "exports/study_tool_export.h"
#include "exports/testing/aimsweb_export.h"
#include "exports/testing/nwea_programs_export.h"

using testing::ElementsAre;
using testing::StartsWith;

namespace {
TEST_F(ExportSchool, StudyToolGetsStudentsWithAStateID) {
  ui.system("file", path("Students.csv")).answer("All files were successfully exported.");
  EXPECT_TRUE(ExportStudyToolFiles());
  EXPECT_THAT(linesOf("Students.csv"),
              ElementsAre("StudentID,FirstName,LastName,LoginName,Password,Email,DateOfBirth",
                          R"(1,"Ann","O""Neil, Jr.","ann","pw","",03/07/2003)", R"(3,"Jo","Cole","","","",)"));
  EXPECT_THAT(linesOf("Schools.csv"), ElementsAre("SchoolID,SchoolName", R"(0005,"Elm, ISD")"));
  EXPECT_THAT(linesOf("Teachers.csv"),
              ElementsAre("TeacherID,FirstName,LastName,LoginName,Password,Email", R"(000500,"",No Teacher,"","","")",
                          R"(000507,"","Lund, K","klund","pw""7","k@elm.example")"));
  EXPECT_THAT(linesOf("Classes.csv"),
              ElementsAre("ClassID,ClassName", R"(0005-00503,"Algebra - S1 - P3")", R"(0005-00601,"Art - S2 - P1")"));
  EXPECT_THAT(linesOf("Class_Teachers.csv"),
              ElementsAre("TeacherID,ClassID", "000507,0005-00503", "000500,0005-00601"));
  EXPECT_THAT(linesOf("Class_Students.csv"), ElementsAre("StudentID,ClassID", "1,0005-00503", "3,0005-00601"));
  EXPECT_THAT(linesOf("School_Classes.csv"), ElementsAre("SchoolID,ClassID", "0005,0005-00503", "0005,0005-00601"));

  SessionPrivileges.Passwords = 3;
  ui.answer("You do not have the privileges");
  EXPECT_FALSE(ExportStudyToolFiles());
}

TEST_F(ExportSchool, NweaGetsALineForEachProgramOfAStudent) {
  constexpr ItemId lunch = 1002, titleOne = 1004, groupEC = 1015, ninthGrade = 1026, grades = 2402, from = 1130;
  ui.pick(2701, 2).click(lunch).click(OK).answer("does not have a program name set").type("FRL");
  ui.click(ninthGrade).click(groupEC).type("Early").click(titleOne).type("T1").system("file", path("spf")).click(OK);
  ExportSPFData();
  const char* header =
      "Term Name|Student ID|Student Last Name|Student First Name|Student Middle Initial|Special Program Name";
  EXPECT_THAT(linesOf("spf"),
              ElementsAre(header, "Winter 2018|4711|O\"Neil, Jr.|Ann|L|FRL", "Winter 2018|4711|O\"Neil, Jr.|Ann|L|T1",
                          "Winter 2018|4711|O\"Neil, Jr.|Ann|L|", "Winter 2018|2|Berg|Jo| |T1",
                          "Winter 2018|2|Berg|Jo| |Early", "Winter 2018|3|Cole|Jo| |FRL", "Winter 2018|3|Cole|Jo| |"));

  // Remembered choices count only where they apply, and for a user who may see them.
  StateSelector = Wisconsin;
  SessionPrivileges.Sensitive = 3;
  ui.check([&] { EXPECT_FALSE(ui.visible(lunch)); }).pick(2702, "State ID").click(grades).type(from, "1");
  ui.system("file", path("spf")).click(OK);
  ExportSPFData();
  EXPECT_THAT(linesOf("spf"), ElementsAre(header, "Winter 2018|71|O\"Neil, Jr.|Ann|L|", "Winter 2018|73|Cole|Jo| |"));
}

TEST_F(ExportSchool, AimsWebGetsALineForEachStudentOfAChosenClass) {
  constexpr ItemId groupEC = 2715, addAll = 1062;
  ui.type(1101, "North/South").type(1102, "High").pick(groupEC, "Preschool Age 4").click(OK);
  ui.click(addAll).system("file", path("aims")).click(OK);
  ExportAIMSWebData();
  EXPECT_THAT(linesOf("aims"),
              ElementsAre(StartsWith("DistrictName|SchoolName|TeacherFirstName|TeacherMiddleName|"),
                          "North/South|High|Kay||Lund||||Algebra|Ann|Lee|O\"Neil, Jr.|4711||9||F|03/07/2003|R|"
                          "General Ed|Unknown|No|Yes|Yes|Yes|No|No|No|No|No|No|Yes||",
                          StartsWith("North/South|High|||||||Art|Jo||Berg|2||P4||M|00/00/0000|N|"),
                          StartsWith("North/South|High|||||||Art|Jo||Cole|3||9||M|00/00/0000|F|")));
}

TEST_F(ExportSchool, CoursesAreCountedBySexRaceAndNeed) {
  StateSelector = Iowa;
  ui.click(OK).system("print", "all").click(OK);
  CourseDisaggregationCommand();
  EXPECT_THAT(ui.printed.at(0), testing::IsSupersetOf({"5 | Algebra |   1 | 0 | 1 | 1 | 0 | 0 | 0 | 0 | 1 | 1 | 0 | 1",
                                                       "6 | Art |   2 | 2 | 0 | 0 | 0 | 0 | 0 | 0 | 0 | 0 | 1 | 0"}));

  StateSelector = Minnesota;  // which begins with the former codes
  ui.click(2403).click(OK).pick(2703, 5).click(OK).system("print", "text").system("file", path("tab")).click(OK);
  CourseDisaggregationCommand();
  EXPECT_THAT(linesOf("tab", "\r"),
              ElementsAre("Number|Name|Total|Male|Female|C|C|H|C|C|IEP|F/R", "5|Algebra|  1|0|1|0|0|1|0|0|1|1"));

  SessionPrivileges.Sensitive = 3;
  ui.click(OK).click(OK).system("print", "text").system("file", path("tab")).click(OK);
  CourseDisaggregationCommand();
  EXPECT_THAT(linesOf("tab", "\r").at(0), testing::EndsWith("|IEP"));
}
}  // namespace
