#include "exports/testing/class_roster.h"

#include "../scheduling/reports/scheduled_school.h"

namespace {
using ClassRoster = ScheduledSchool;

TEST_F(ClassRoster, HasALineForEachMemberAndChosenSection) {
  constexpr ItemId term = 2701, beginDate = 1101, days = 1102, lowGrade = 1105, highGrade = 1106, addAll = 1062;
  TestDatabase_Make({&names::SysInfo_SchoolData, &names::DayNames});
  SessionPrivileges.StudentGeneralData = 2;
  DistrictNameText = "Ely";
  DistrictNumberText = "696";
  enroll("Young", 8, 'F', {{Algebra, 1}});
  enroll("Berg", 12, 'M', {{Algebra, 2}}, [](StudentSummaryRecord& student) {
    student.MiddleName = "Lee";
    student.BirthYear = 2000;
    student.BirthMonth = 3;
    student.BirthDate = 5;
  });
  ui.pick(term, 2).type(beginDate, "9/1/15").click(OK).answer("This date is not valid for the current school year.");
  ui.type(beginDate, "9/1").type(days, "170").type(lowGrade, "12").type(highGrade, "9").click(OK);
  ui.click(addAll).system("file", file(0).string()).click(OK);
  ExportNweaCrfCommand();

  const Lines lines = Str_Split(written(), '\n');
  ASSERT_EQ(lines.size(), 8u);  // headings, three of Vang, two of Adams, one of Berg
  EXPECT_THAT(lines[0], testing::StartsWith("Term Name\tBeginning Instructional Date\t"));
  EXPECT_EQ(lines[6],
            "Winter 2018\t09/01/2017\t170\t\t\tEly\t696\t\t0\t\t\t\tMATH I\t2\t\t\t107\tBerg\tJo\tL\t3/5/2000\tM\t12\t"
            "Caucasian\tEnglish\r");
  EXPECT_EQ(Preferences.CrfLowGrade, 9);

  for (const auto right : {&PrivilegeSet::StudentGeneralData, &PrivilegeSet::Schedules}) {
    const std::uint8_t before = std::exchange(SessionPrivileges.*right, 3);
    ui.answer("You do not have the privileges to export this data.");
    ExportNweaCrfCommand();
    SessionPrivileges.*right = before;
  }
}
}  // namespace
