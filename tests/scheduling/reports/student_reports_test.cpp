#include "scheduled_school.h"
#include "scheduling/student_forms/student_schedules.h"
#include "scheduling/student_forms/verify_registration.h"
#include "scheduling/student_reports/registration_check.h"
#include "scheduling/student_reports/schedule_table.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
using StudentSchedules = ScheduledSchool;
constexpr ItemId from = 1101, to = 1102, wholeYear = 2423, twoUp = 2414;
constexpr const char* NotLocked = "Student schedules are not completely locked.";

TEST_F(StudentSchedules, FillFreePeriodsWithStudyHalls) {
  StudyHallGrid studyHalls{};
  for (auto& day : studyHalls[10][1]) day[2] = 2;  // grade 10, the second quarter, period 3
  ASSERT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_StudyData(errors, studyHalls)));
  ui.click(wholeYear).click(OK);
  print();
  PrintSchedulesFromEditWindow(1);
  EXPECT_THAT(page(0, 3), ElementsAre("Period | Course | No. | Term | Days | Teacher | Room",
                                      "1 | MATH I | 12 | Sem 1 | 1 | 3 | 5 | Berg | 101",
                                      "1 | Study | Sem 1 |  2 4 6   ", "2 | Study | Sem 1 | 123456   ",
                                      "3 | Study | Qtr 1 | 123456   ", "3 | Study | Qtr 2 | 123456  Studio ",
                                      "1 | MATH I | 12 | Sem 2 | 1 | 2 | 3 | 4 | 5 | 6 | Berg | 101",
                                      "2 | ART | 20 | Sem 2 | 1 | 2 | 3 | 4 | 5 | 6 | Cole | Studio",
                                      "3 | ART | 20 | Sem 2 | 1 | 2 | 3 | 4 | 5 | 6 | Cole | Studio"));
}

TEST_F(StudentSchedules, GoToEachPrimaryContact) {
  const std::vector<ContactRecord> parents{{1, "Mrs.", "Mai", "Vang", "1 Elm"}, {2, "", "Tou", "Vang"}};
  StudentContactRef links{.StuRefNum = 1};
  for (const ContactRecord& parent : parents) links.Slots[parent.FamRefNum] = {parent.FamRefNum, true, true, true, 1};
  ASSERT_TRUE(SqlSucceeded(SqlInsert_Contacts(errors, parents)));
  ASSERT_TRUE(SqlSucceeded(SqlSave_StudentContactRef(errors, links)));
  ui.answer(NotLocked).click(2401).type(to, "999").click(twoUp).click(OK);
  print();
  PrintSchedulesCommand();
  ASSERT_EQ(ui.printed.size(), 2u);  // Adams and Newcomer; Vang twice
  EXPECT_THAT(page(1), testing::IsSupersetOf({HasSubstr("Mrs. Mai Vang"), HasSubstr("Tou Vang")}));
  EXPECT_EQ(Preferences.FormHeight, 4);

  Preferences.FileCardPhoto = true;
  ui.answer(NotLocked).click(2401).type(to, "999").click(1002).check([&] { EXPECT_FALSE(ui.enabled(1003)); }).click(OK);
  print();
  ReferenceCardsCommand();
  ASSERT_EQ(ui.printed.size(), 4u);  // three cards on a page, then one
  EXPECT_THAT(page(3), Contains(HasSubstr("Tou Vang")));
  EXPECT_FALSE(Preferences.FileCardPhoto);
}

TEST_F(StudentSchedules, AreExportedForTheWholeYear) {
  ui.system("file", file(0).string()).system("file", "");
  EXPECT_TRUE(ExportsMenu_StudentSchedules());
  EXPECT_THAT(written(),
              testing::EndsWith("Room Name\r\n"
                                "102\tAdams\tJo\t\t9\t\tSem 1\t1\t12\tMATH I\t01201\t1 3 5 \t1\tBerg\t1\t101\r\n"
                                "102\tAdams\tJo\t\t9\t\tSem 2\t1\t12\tMATH I\t01203\t123456\t1\tBerg\t1\t101\r\n"
                                "101\tVang\tJo\t\t10\t\tSem 1\t1\t12\tMATH I\t01201\t1 3 5 \t1\tBerg\t1\t101\r\n"
                                "101\tVang\tJo\t\t10\t\tSem 2\t1\t12\tMATH I\t01203\t123456\t1\tBerg\t1\t101\r\n"
                                "101\tVang\tJo\t\t10\t\tSem 2\t2\t20\tART\t02060\t123456\t2\tCole\t2\tStudio\r\n"
                                "101\tVang\tJo\t\t10\t\tSem 2\t3\t20\tART\t02060\t123456\t2\tCole\t2\tStudio\r\n"));
  EXPECT_FALSE(ExportsMenu_StudentSchedules());
}

TEST_F(StudentSchedules, TakeNoMoreStatementsForMoreStudents) {
  const auto statements = [&] {
    int count = 0;
    sqlFault = [&](std::string_view) { return ++count < 0; };
    ui.click(2401).type(to, "999").click(OK).click(Cancel);
    PrintSchedulesFromEditWindow(0);
    sqlFault = nullptr;
    return count;
  };
  const int few = statements();
  for (int n = 0; n < 20; ++n) enroll("More", 9, 'M', {{Art, 60}});
  EXPECT_EQ(statements(), few);
}

TEST_F(StudentSchedules, TableHoldsThreeClassesInAPeriod) {
  enroll("Busy", 12, 'F', {{Art, 60}, {Art, 60}, {Art, 60}, {Art, 60}});
  ui.type(from, "10").key("Alt+Q").key("Right", 2).click(OK);
  askForFiles();
  ScheduleTableCommand();
  EXPECT_THAT(
      written(),
      testing::EndsWith("Per. 3 Room\r"
                        "Busy, Jo  \t106\t\t\t\tART / ART / ART\tCole / Cole / Cole\tStudio / Studio / Studio\t\t\t\r"
                        "Vang, Jo  \t101\tMATH I\tBerg\t101\tART\tCole\tStudio\t\t\t\r"));

  ui.type(to, "13")
      .click(OK)
      .answer("from 0 to 12")
      .type(to, "0")
      .type(from, "0")
      .click(OK)
      .answer("No students found");
  ScheduleTableCommand();
}

TEST_F(StudentSchedules, CountACourseOfTheWholeYearOnce) {
  enroll("Half", 12, 'F', {{Algebra, 0, Term::Sem2}});
  ui.type(1103, "1.75").click(2402).click(OK);
  print();
  RegistrationCheckCommand();
  EXPECT_THAT(page(0), ElementsAre(HasSubstr("fewer than 1.750 credits"), "Student | Grade | Credits",
                                   "Newcomer, Jo | 9 | 0.000", "Vang, Jo | 10 | 1.500", "Half, Jo | 12 | 0.500"));

  ui.type(from, "102").type(to, "102").click(OK);
  print();
  VerifyRegistrationCommand();
  EXPECT_THAT(page(1)[0], HasSubstr("Registered for: 1.750 credits.     Total : 1.750 credits"));
  EXPECT_THAT(page(1), testing::IsSupersetOf({"MATH I | 1.000", "ART | 0.500", "ZOOLOGY | 0.250"}));

  ui.type(from, "101").type(to, "101").click(OK);
  askForFiles();
  VerifyRegistrationCommand();
  EXPECT_EQ(written(), "Stu ID\tCourse\r101\t12\r101\t12\r101\t20\r");
}
}  // namespace
