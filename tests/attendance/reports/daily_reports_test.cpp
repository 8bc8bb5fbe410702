#include "attendance/reports/attendance_totals.h"
#include "attendance/reports/drop_add_report.h"
#include "attendance/reports/membership_count.h"
#include "attendance/reports/report_for_a_day.h"
#include "attendance/reports/report_for_a_student.h"
#include "attendance_school.h"
#include "scheduling/student_report_options.h"
#include "session/rights.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::StartsWith;

namespace {
using DailyReports = AttendanceSchool;
const ContactRecord Mother{.FamRefNum = 1,
                           .FirstName = "Mai",
                           .LastName = "Vang",
                           .Address = "1 Elm",
                           .City = "Ely",
                           .State = "MN",
                           .Zip = "55731",
                           .Email = "mai@example.org",
                           .Phones = {ContactPhone{30, "555-0100"}}};

AttendanceRec memberFromTo(int first, int last, decltype(AttendanceRec::AttCodes) codes = {}) {
  AttendanceRec record{.AttCodes = codes};
  record.AttendanceValue.fill(NonmemberDay);
  std::fill(record.AttendanceValue.begin() + first - 1, record.AttendanceValue.begin() + last, 0);
  return record;
}

TEST_F(DailyReports, ListADayAndWriteItsCalls) {
  enroll(student("Vang", 3), {{2, 0x06}});
  enroll(student("Lee", 3), {{2, 0x2C}});
  enroll(student("Adams", 4), {{2, 0x48}});
  enroll(student("Off", 5), {{2, 0x1E}});
  enroll(student("Gone", 3), {{2, NonmemberDay}});
  givePrimaryContacts(1, {Mother});
  specialDay(2, 5, NoSchool);
  ui.type(1101, "2").click(1001).click(OK);
  print();
  RunReportForADay();
  EXPECT_THAT(page(0),
              ElementsAre("Day # 2  Wed 09/06/17", "Name | ID# | Grade", "Lee, Jo | 102 |  3 | Tdy Pm Ex | Abs Am Un",
                          "Vang, Jo | 101 |  3 | Abs Am Ex | Abs Pm Ex", "Adams, Jo | 103 |  4 | Tdy Am Un",
                          "Off, Jo | 104 |  5", "Total Student Days Absent =   1.5      Total Tardies = 2"));
  ui.type(1101, "2").click(OK);
  askForFile();
  RunReportForADay();
  EXPECT_EQ(written(),
            "Home Phone\tStudent Name\tStudent #\tEmail\tGrade\tDate\tAttendanceArray\tLanguageInd\tSchoolCode\r\n"
            "\tLee, Jo\t102\t\t3\t09/06/17\tAUTE\t\t5\r\n"
            "555-0100\tVang, Jo\t101\tmai@example.org\t3\t09/06/17\tAEAE\t\t5\r\n"
            "\tAdams, Jo\t103\t\t4\t09/06/17\tTU  \t\t5\r\n"
            "\tOff, Jo\t104\t\t5\t09/06/17\t    \t\t5\r\n");
  ui.type(1101, "").click(OK).answer("Everyone present on day # 10.");  // today: the year is over
  RunReportForADay();
}

TEST_F(DailyReports, GiveEachStudentAPageWithEveryStretchOfEnrollment) {
  enroll(student("Vang", 3), {{2, 0x1E}, {4, NonmemberDay}, {6, 0x48}, {11, 0x06}});
  enroll(student("Adams", 4));
  givePrimaryContacts(1, {Mother});
  const auto choose = [&] { ui.click(2403).type(1101, "0").type(1102, "12").type(1105, "10").click(OK); };
  choose();
  print();
  RunReportForAStudent();
  ASSERT_EQ(ui.printed.size(), 2u);
  EXPECT_THAT(page(0), ElementsAre("Day # 1  Tue 09/05/17  through day # 10  Thu 09/14/17",
                                   StartsWith("Vang, Jo | Student #: 101 | Grade:  3 | Birthdate:"),
                                   "Mai Vang | 555-0100 | 1 Elm | Ely, MN  55731", "# | Day Name",
                                   "2 | Wed 09/06/17 | Abs Am Un | Abs Pm Un", "6 | Sun 09/10/17 | Tdy Am Un",
                                   "Days Absent:  1.0 (0.0 Ex, 1.0 Un)   Present:  2.0   Enrolled:  3.0 | Tardies: 0 "
                                   "(0 Ex, 0 Un) | Start: 09/05/17  End: 09/07/17",
                                   "Days Absent:  0.0 (0.0 Ex, 0.0 Un)   Present:  6.0   Enrolled:  6.0 | Tardies: 1 "
                                   "(0 Ex, 1 Un) | Start: 09/09/17  End: 09/14/17"));
  EXPECT_THAT(page(1), Contains("  No absences or tardies for this student."));

  const std::string tabs(12, '\t'), family = "\tMai Vang\t555-0100\t \t\r";
  const std::string lines =
      "Stu #\tName\tGrade\tDay #\tDate\tTardy AM\tTardy PM\tAbsent AM\tAbsent PM\tPrimary Contact\tPhone\tPrimary "
      "Contact\tPhone\r"
      "101\tVang, Jo\t 3\t2\tWed 09/06/17\t\t\tAbs Am Un\tAbs Pm Un" +
      family + "101\tVang, Jo\t 3\t6\tSun 09/10/17\tTdy Am Un\t\t\t" + family;
  choose();
  askForFile();
  RunReportForAStudent();
  EXPECT_EQ(written(), "Report For A Student covering day # 1  Tue 09/05/17  through day # 10  Thu 09/14/17" + tabs +
                           "\r" + tabs + "\r" + lines);

  SessionPrivileges.Attendance = 1;
  ui.system("file", file.string());
  EXPECT_TRUE(ExportReportForAStudentAllStudents());
  EXPECT_THAT(written(), StartsWith(lines + "101\tVang, Jo\t 3\t11\t"));
  SessionPrivileges = {};
  ui.answer("You do not have access to Attendance.");
  EXPECT_FALSE(ExportReportForAStudentAllStudents());
}

TEST_F(DailyReports, AskForReasonsWhereClassesAreCounted) {
  constexpr ItemId reasons = 1061, summary = 2520, list = 2601, deselectAll = 1063;
  CurrentAdminInfo->ReasonTexts[3] = "Ill";
  enroll(student("Vang", 3));
  ReferenceCardsOptions options{.Mode = ReferenceCardsOptions::ClassroomAttendance};
  const auto expectSummary = [&](const char* text) { ui.check([this, text] { EXPECT_EQ(ui.text(summary), text); }); };
  expectSummary("All selected");
  ui.click(reasons).click(deselectAll).row(list, 3).click(OK);
  expectSummary("Ill");
  ui.click(reasons).row(list, 7).click(OK);
  expectSummary("Multiple selected");
  ui.click(2403).type(1101, "3").click(OK, "Alt");
  EXPECT_TRUE(ReferenceCardsOptionsDialog(options, SchoolCalendar(days)));
  EXPECT_TRUE(std::ranges::count(options.Reasons, true) == 2 && options.Reasons[3] && options.Reasons[7]);
  EXPECT_FALSE(options.students.members);
}

TEST_F(DailyReports, FindEntriesAndWithdrawals) {
  print();
  DropAddReport();
  EXPECT_THAT(page(0), ElementsAre("No students were added or dropped."));

  enroll(student("Vang", 3), {}, memberFromTo(3, 8, {203, 104, 205}));
  enroll(student("Lee", 4), {}, memberFromTo(1, 2, {204}));
  askForFile();
  DropAddReport();
  EXPECT_EQ(written(),
            "Drop or Add\tDay #\tDay Name\tStudent #\tID #\tGrade\tName\tCode\tComment\r"
            "Add\t1\tTue 09/05/17\t101\t\t 3\tVang, Jo\t5\t\r"
            "Add\t3\tThu 09/07/17\t101\t\t 3\tVang, Jo\t3\t\r"
            "Drop\t2\tWed 09/06/17\t102\t\t 4\tLee, Jo\t4\tCode error\r"
            "Drop\t8\tTue 09/12/17\t101\t\t 3\tVang, Jo\t4\t\r");

  StateSelector = Iowa;
  StudentSummaryRecord moved = student("Moved", 5);
  moved.IsMember = false;
  moved.IsLeftOutOfAttendance = 1;
  enroll(moved, {}, {.LastLocation = 1});
  ASSERT_TRUE(SqlSucceeded(SqlWriteStudent_EnrollmentHistoryV3(errors, 3, {{.EntryCode = 1}})));
  print();
  DropAddReport();
  EXPECT_THAT(page(1), ElementsAre(StartsWith("Day | "), "*** Students Added or Reentered...", StartsWith("Day # 1 |"),
                                   StartsWith("Day # 3 |"), StartsWith("Day | "), "*** Students Dropped...",
                                   StartsWith("Day # 0 | Prior to SchYr | 103"), EndsWith("Code error"),
                                   StartsWith("Day # 8 |")));
}

TEST_F(DailyReports, CountMembersDayByDay) {
  enroll(student("Girl", 12), {{1, 0x06}});
  enroll(student("Unknown", 12, ' '), {{2, NonmemberDay}});
  enroll(student("Boy", 11, 'M'));
  specialDay(1, 12, NoMorning);
  specialDay(2, 11, NoSchool);
  ui.type(1102, "2").click(OK);
  print();
  RunMembershipCount();
  std::string none;  // up to grade 10
  for (int grade = 0; grade < 17; ++grade) none += " | .";
  EXPECT_THAT(page(0), ElementsAre(StartsWith("Day # 1"), EndsWith("11 | 12 | Total"),
                                   "Day 1 | F" + none + " | . | 2 | 2", "09/05 | M" + none + " | 1 | . | 1",
                                   "Totals" + none + " | 1 | 2 | 3", "Day 2 | F" + none + " | . | 1 | 1",
                                   "09/06 | M" + none + " | . | . | 0", "Totals" + none + " | . | 1 | 1"));
}

TEST_F(DailyReports, AverageAttendanceAndMembership) {
  StudentSummaryRecord girl = student("Girl", 3);
  girl.Race = 2;
  enroll(girl, {{2, 0x1E}, {3, 0x04}});
  enroll(student("Boy", 3, 'M'), {}, memberFromTo(6, 255));
  enroll(student("Later", 3), {}, memberFromTo(11, 255));
  specialDay(1, 3, NoAfternoon);
  ui.type(1102, "10").click(OK);
  print();
  RunAttendanceTotals();
  EXPECT_THAT(page(0), ElementsAre(EndsWith("All Ethnic Groups"), "Pupil | Absent",
                                   "Grade | # Days | Count | Member | Attend | Exc | Unx | Total | ADA | % Att | ADM",
                                   " 3 | M | 9.5 | 1 | 5.0 | 5.0 | 0.0 | 0.0 | 0.0 | 0.53 | 100.00 | 0.53",
                                   " 3 | F | 9.5 | 1 | 9.5 | 8.0 | 0.5 | 1.0 | 1.5 | 0.84 | 84.21 | 1.00",
                                   " 3 | Tot | 9.5 | 2 | 14.5 | 13.0 | 0.5 | 1.0 | 1.5 | 1.37 | 89.66 | 1.53",
                                   StartsWith("Totals M | 1 |"), StartsWith("Totals F | 1 |"),
                                   "Total | 2 | 14.5 | 13.0 | 0.5 | 1.0 | 1.5 | 1.37 | 89.66 | 1.53"));

  girl.Grade = 4;  // which has ten school days: no average for all
  enroll(girl);
  ui.type(1102, "10").pick(2703, "2").click(OK);
  print();
  RunAttendanceTotals();
  EXPECT_THAT(page(1).front(), EndsWith("Ethnic Group #2"));
  EXPECT_EQ(page(1).back(), "Total | 2 | 19.5 | 18.0 | 0.5 | 1.0 | 1.5 | 92.31");
}
}  // namespace
