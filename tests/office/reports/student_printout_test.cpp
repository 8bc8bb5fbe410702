#include "office/reports/student_printout.h"

#include <gmock/gmock.h>

#include "grades/vocabulary/grade_values.h"
#include "office/student_data/edited_student_fixture.h"
#include "platform/files.h"
#include "session/course_table.h"
#include "support/fixed_clock.h"
#include "support/ui_script.h"

namespace {
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;
constexpr ItemId both = 2403, everybody = 2405;

struct StudentPrintoutTest : EditedStudentFixture {
  void TearDown() override {
    allCourses.assign(CourseCount, {});
    CurrentAdminInfo->GradeValues = {};
    EditedStudentFixture::TearDown();
  }
  std::string printed() {
    std::string text;
    for (const auto& page : std::exchange(ui.printed, {}))
      for (const std::string& row : page) text += row + "\n";
    return text;
  }
  UiScript ui;
};

TEST_F(StudentPrintoutTest, ShowsWhatTheUserMaySee) {
  TestDatabase_Make({&names::Courses, &names::CourseSections, &names::SysInfo_GradeValues});
  ASSERT_EQ(SqlDefaultConnection.run(e, "INSERT INTO " + SqlName(names::Courses) + " (CourseNum) VALUES (12)"), 0);
  allCourses.assign(CourseCount, {});
  allCourses[12] = {.StoredName = "ALGEBRA I#2", .IsTermGrade = true, .IsSubTerm1Gr = true, .CourseTermType = 2};
  allCourses[12].Sections[0] = {.IsInUse = true, .SectionID = 1, .TermCode = 2, .Period = 3};
  allCourses[12].Weight = 1, allCourses[12].GradCreditVal = allCourses[12].GpaVal = 13;
  CurrentAdminInfo->GradeValues[13] = {"A-", 3.5, true, true};
  ASSERT_TRUE(WriteCourseData() && SaveGradeNames());
  StuSchedGradesRec schedule{.earned = 3, .attempted = 4, .gradePoints = 12};
  schedule.slots[7] = {.course = 12, .section = 1, .first = {.subTerm = {13}, .term = 13, .comment = {0, 4}}};
  ASSERT_TRUE(WriteStudentRecord_ScheduleGrades(1, schedule));

  StateSelector = Minnesota;
  SessionPrivileges.Schedules = SessionPrivileges.Grades = 2;
  const auto print = [&] {
    ui.click(both).click(OK).system("print", "all").key("Return");
    GeneralData_PrintStudent(1);
    return printed();
  };
  const auto courses = AllOf(HasSubstr("S1 | 3 | 12 | ALGEBRA I | A- | A- | 4\n"),
                             HasSubstr("Previous: | 3.000 | 4.000 | 12.000 | 3.000\n"
                                       "This Yr: | 1.000 | 1.000 | 3.500 | 3.500\n"
                                       "Total: | 4.000 | 5.000 | 15.500 | 3.100\n"));
  EXPECT_THAT(print(), AllOf(HasSubstr("Password -  | ****"), HasSubstr("In MARSS -  | Y"), HasSubstr("03/05/1917"),
                             HasSubstr("Type -  | Primary - Mother"), courses));
  SessionPrivileges.StudentGeneralData = 0;
  EXPECT_THAT(print(), AllOf(Not(HasSubstr("Birth")), Not(HasSubstr("Eve")), courses));
  ui.click(both).click(OK).system("print", "text").key("Return");  // nobody asks for a file
  GeneralData_PrintStudent(1);
  SessionPrivileges.Grades = 3;
  EXPECT_THAT(print(), AllOf(HasSubstr("S1 | 3 | 12 | ALGEBRA I\n"), Not(HasSubstr("A-")), Not(HasSubstr("GPA"))));
  SessionPrivileges.Schedules = 3;
  ui.click(OK).answer("You do not have access to this data.");
  GeneralData_PrintStudent(1);
}

TEST_F(StudentPrintoutTest, TheDistrictHasNoCourses) {
  const TestDistrict office(TestDistrict::District);
  SessionPrivileges.Schedules = 2;
  ui.click(OK).answer("Please log into a building");
  GeneralData_PrintStudent(1, StudentData::Schedule);
}

TEST_F(StudentPrintoutTest, NothingIsPrintedWithoutTheContacts) {
  sqlFault = [](std::string_view text) { return text.find("FROM `Contacts`") != text.npos; };
  ui.click(OK).answer("refused");
  GeneralData_PrintStudent(1);
  sqlFault = nullptr;
}

std::string times(int n, std::string_view text) { return n ? std::string(text) + times(n - 1, text) : ""; }

TEST_F(StudentPrintoutTest, TheFileHasThreeContactsOfEachKind) {
  const FixedClock clock({2018, 3, 8});
  StateSelector = Iowa;
  StudentContactRef ref;
  ASSERT_EQ(ReadStudentContactRef(7'000'001, false, ref), Access::ReadOnly);
  for (std::size_t n = 5; n < 8; ++n) ref.Slots[n] = {.FamRefNum = 8, .IsUsed = true, .RecordType = 1};
  ref.Slots[5].Description = "Aunt\t2", ref.Slots[7].Description = "Fourth";
  ref.Slots[9] = {.FamRefNum = 9, .IsUsed = true, .RecordType = 7};
  ref.Migrant = 2, ref.MigrantDate = day, ref.ImmigrantFrom = "Peru";
  ASSERT_TRUE(WriteStudentContactRef(7'000'001, ref));
  ASSERT_TRUE(WriteContact({.FamRefNum = 8, .LastName = "Pena", .Email = "a@b", .Phones = {{{20, "555", "desk"}}}}));

  std::string heading =
      "Student ID#|Stu Last Name|Stu First Name|Stu Middle Name|Soc Sec|Email|ID #|Birthplace|Grade|Last School|"
      "Building #|QEL Building #|Advisor|Sex|Active|Birth Date|Ranked|Entry Date District|Entry Date School|"
      "In Attendance|Graduation Date|In SRI|Honor Roll|Homeless|Locker|Combin|Resident|Transp|County|Bus|SpEd|"
      "SpEd Date|IEP|IEP Date|ELL|ELL Entry|ELL Exit|Migrant|Migrant Date|Duration|Immigrant|Immigrant Date|"
      "Immigrated From|";
  for (const char* kind : {"Prim", "Secon", "Emerg", "Doc", "Storm", "Other"})
    for (int n = 1; n <= 3; ++n)
      for (const char c : std::string_view(
               "Type|Description|Contact Last Name|Contact First Name|Address|City|State|Zip|In Reports|In Mailings|"
               "Email|Phone 1 Type|Phone 1|Phone 1 Desc|Phone 2 Type|Phone 2|Phone 2 Desc|Phone 3 Type|Phone 3|"
               "Phone 3 Desc|Phone 4 Type|Phone 4|Phone 4 Desc|"))
        heading += c == '|' ? Fmt(" %s %d|", kind, n) : std::string{c};
  const std::string general =
      "|Marie|||||5||50|5||F|Y|03/05/1917|N|09/06/2017||Y||Y|Y|0|A12|  /  /  |0|0|0  |0  "
      "|N||Y|09/06/2017|Y|09/06/2017||";
  const std::string eve = "Smith|Eve|12 Main St|Ely|MN|55731|", noPhones = times(4, "Unknown|||"),
                    none = times(23, " |");
  const std::string mother = "Primary|Mother|" + eve + "Y|N||" + noPhones;
  const std::string aunt = "|Pena||||||N|N|a@b|Work 1|555|desk|" + times(3, "Unknown|||");
  const std::string others = times(6, none) + "Doctor||" + eve + "N|Y||" + noPhones + times(8, none) + "\r";
  const std::string plain = general + "0|||N|||" + mother + none + none + others;
  std::string expected = heading + "\r102|Adams|Jo" + plain + "101|Smith|Ann" + general +
                         "2|09/06/2017|0.50 years|N||Peru|" + mother + "Primary|Aunt 2" + aunt + "Primary|" + aunt +
                         others + "103|Smythe|Cy" + plain;
  std::ranges::replace(expected, '|', '\t');

  const fs::path file = fs::path(getenv("QEL_TEST_FOLDER")) / "student data.txt";
  ui.click(everybody).click(OK).system("print", "text").system("file", file.string()).key("Return");
  GeneralData_PrintStudent(1);
  std::string bytes;
  ASSERT_EQ(File_ReadAll(file, bytes), noErr);
  EXPECT_EQ(bytes, expected);

  ui.click(OK).system("print", "text").system("file", (file / "below").string()).key("Return");
  ui.answer("Error creating TEXT file.");
  GeneralData_PrintStudent(1);
}
}  // namespace
