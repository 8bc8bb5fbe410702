#include "students/student_printout.h"

#include <gmock/gmock.h>

#include <sstream>

#include "edited_student_fixture.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/files.h"
#include "session/course_table.h"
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
  CurrentAdminInfo->GradeValues[13].Name = "A-";
  ASSERT_TRUE(LockCourseData() && WriteCourseData() && SaveGradeNames() && UnlockCourseData(true));
  StuSchedGradesRec schedule{.earned = 3, .attempted = 4, .gradePoints = 12};
  schedule.slots[7] = {.course = 12, .section = 1, .first = {.subTerm = {13}, .term = 13, .comment = {0, 4}}};
  ASSERT_TRUE(WriteStudentRecord_ScheduleGrades(1, schedule));

  StateSelector = 1;
  SessionPrivileges.Schedules = SessionPrivileges.Grades = 2;
  const auto print = [&] {
    ui.click(both).click(OK).system("print", "all").key("Return");
    GeneralData_PrintStudent(1);
    return printed();
  };
  const auto courses = AllOf(HasSubstr("s1 | 3 | 12 | ALGEBRA I | A- | A- | 4\n"),
                             HasSubstr("Previous: | 3.000 | 4.000 | 12.000 | 3.000\n"));
  EXPECT_THAT(print(), AllOf(HasSubstr("Password -  | ****"), HasSubstr("In MARSS -  | Y"), HasSubstr("03/05/1917"),
                             HasSubstr("Type -  | Primary - Mother"), courses));
  SessionPrivileges.StudentGeneralData = 0;
  EXPECT_THAT(print(), AllOf(Not(HasSubstr("Birth")), Not(HasSubstr("Eve")), courses));
  SessionPrivileges.Schedules = SessionPrivileges.Grades = 0;
  ui.click(OK).answer("You may not see these data.");
  GeneralData_PrintStudent(1);
}

TEST_F(StudentPrintoutTest, TheFileHasThreeContactsOfEachKind) {
  StateSelector = 4;
  StudentContactRef ref;
  ASSERT_EQ(ReadStudentContactRef(7'000'001, false, ref), Access::ReadOnly);
  for (std::size_t n = 5; n < 9; ++n) ref.Slots[n] = {.FamRefNum = 9, .IsUsed = true, .RecordType = 1};
  ref.Slots[5].Description = "Aunt\t2", ref.Slots[8].Description = "Fifth";
  ref.Slots[9] = {.FamRefNum = 9, .IsUsed = true, .RecordType = 7};
  ASSERT_TRUE(WriteStudentContactRef(7'000'001, ref));
  const fs::path file = fs::path(getenv("QEL_TEST_FOLDER")) / "student data.txt";
  ui.click(everybody).click(OK).system("print", "text").system("file", file.string()).key("Return");
  GeneralData_PrintStudent(1);

  std::string bytes;
  ASSERT_EQ(File_ReadAll(file, bytes), noErr);
  std::istringstream stream(bytes);
  std::vector<std::string> lines;
  for (std::string line; std::getline(stream, line, '\r');) lines.push_back(line);
  ASSERT_EQ(lines.size(), 4u);
  for (const std::string& line : lines) EXPECT_EQ(std::ranges::count(line, '\t'), 43 + 6 * 3 * 23) << line;
  EXPECT_THAT(lines[0], HasSubstr("\tIn SRI\t"));
  EXPECT_THAT(lines[1], HasSubstr("102\tAdams\tJo\t"));
  EXPECT_THAT(lines[2], AllOf(HasSubstr("\tAunt 2\t"), Not(HasSubstr("Fifth")), Not(HasSubstr("Lunch"))));
}
}  // namespace
