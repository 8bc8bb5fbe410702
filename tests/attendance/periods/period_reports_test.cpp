#include "attendance/periods/reports/period_reports.h"
#include "attendance/periods/period_school.h"
#include "sql/tables/attendance_days.h"

using testing::Contains, testing::EndsWith, testing::HasSubstr, testing::Not;

namespace {
class PeriodReports : public PeriodSchool {
 protected:
  // Berg misses periods 2 and 3 of days 1 to 4, and is tardy in period 0 of day 1.
  PeriodReports() {
    for (int day = 1; day <= 4; ++day)
      mark(day, {{0, Berg, {static_cast<std::uint8_t>(day == 1 ? 0x80 : 0), 0, 0xE0, 0xE0}, {0, 0, 1, 1}}});
  }
  UiScript& askForHtml() { return ui.system("print", "html").system("file", file.string()).click(OK); }
};

TEST_F(PeriodReports, OfADayGoToPaperAndThreeFiles) {
  const auto day = [&](const char* number) -> UiScript& { return ui.type(1101, number).click(OK); };
  day("5").answer("Everyone present on day # 5.");
  PeriodReportForADayCommand();
  day("1");
  print();
  PeriodReportForADayCommand();
  EXPECT_THAT(page(0), Contains("102 | Berg, Jo | 9 | TU 0 | AE 1 | AE 1"));
  EXPECT_EQ(page(0).back(), "1 | Ill <flu>") << "the only reason with a name";
  day("1");
  askForFile();
  PeriodReportForADayCommand();
  EXPECT_THAT(written(), EndsWith("\rDay #1  Tue 09/05/17\t102\tBerg, Jo\t9\t0\t\t\tTdy Unex\t 0 \t\t\t"
                                  "Abs Exc\t 1 Ill <flu>\tAbs Exc\t 1 Ill <flu>\t\t\t\t\t\t\t\t\r"));
  day("1");
  askForHtml();
  PeriodReportForADayCommand();
  EXPECT_THAT(written(), HasSubstr("<td width=\"6%\"><div align=\"left\">A E 1 Ill &lt;flu&gt;</td>\r"));
  const int before = std::exchange(DistrictNumber, 1123);
  day("1");
  askForFile();
  PeriodReportForADayCommand();
  DistrictNumber = before;
  EXPECT_THAT(written(), HasSubstr("\r\n\tBerg, Jo\t102\t\t9\t09/05/17\t  AEAE        \t\t"));
}

TEST_F(PeriodReports, OfADayHaveASignInSectionInSomeDistricts) {
  const int before = std::exchange(DistrictNumber, 1069);
  ui.type(1101, "1").click(OK);
  print();
  PeriodReportForADayCommand();
  DistrictNumber = before;
  EXPECT_THAT(page(1), Contains("_ | _ | _ | _ | _ | _ | _ | _"));
}

TEST_F(PeriodReports, OfAReasonListEveryDay) {
  ui.type(1102, "4").type(1103, "2").pick(2701, 2).click(OK);
  print();
  PeriodReportForAReasonCommand();
  EXPECT_THAT(page(0), Contains("102 | Berg, Jo | 4 | A E  1 | A E  1"));
  EXPECT_THAT(page(0), Not(Contains(HasSubstr("T U"))));
}

TEST_F(PeriodReports, OfFormerDaysHaveWhoHasLeftSince) {
  constexpr ItemId random = 2402, find = 1107;
  StudentSummaryRecord berg = MemoryList[Berg];
  berg.IsMember = false;
  EXPECT_TRUE(WriteStudentRecord_Summary(Berg, berg));
  store(Berg, {{3, NonmemberDay}, {4, NonmemberDay}});
  ui.type(1101, "2").click(OK);
  print();
  PeriodReportForADayCommand();
  EXPECT_THAT(page(0), Contains("102 | Berg, Jo | 9 | AE 1 | AE 1"));
  ui.type(1101, "3").click(OK).answer("Everyone present on day # 3.");
  PeriodReportForADayCommand();
  ui.pick(2701, 2).click(OK);
  print();
  PeriodReportForAReasonCommand();
  EXPECT_THAT(page(1), Contains("102 | Berg, Jo | 2 | A E  1 | A E  1"));
  EXPECT_THAT(page(1), Not(Contains(HasSubstr("Berg, Jo | 3"))));
  ui.click(random).type(find, "berg").click(OK);
  print();
  PeriodReportForAStudentCommand();
  EXPECT_THAT(page(2), Contains("Abs Ex | . | . | 2 | 2 | . | . | . | ."));
}

TEST_F(PeriodReports, CheckCountsPeriodsAsDays) {
  const std::array<std::uint8_t, 10> missed{0, 0, 0xE0, 0xE0, 0xE0, 0xE0}, ill{0, 0, 1, 1, 1, 1};
  mark(5, {{0, StrangersNumber, missed, ill}, {0, Berg, missed, ill}});
  mark(6, {{0, Berg, missed, ill}});
  specialDay(5, 9, NoSchool);
  const MarkedDayRow notExcused[]{{{7, Berg, {0, 0, 0xC0}}, 1}, {{8, Berg, {0, 0, 0xC0}}, 1}};
  EXPECT_TRUE(SqlSucceeded(SqlSaveRows_PeriodAttendance(errors, notExcused)));
  store(Berg, {{6, NonmemberDay}, {7, ComposeAttDayCode({AbsE, AbsE})}, {8, ComposeAttDayCode({AbsE, Pres})}});
  ui.type(1101, "30").type(1102, "1").type(1103, "3").click(OK);
  print();
  PeriodAbsentTardyCheckCommand();
  EXPECT_THAT(page(0), Contains("102 | Berg, Jo | 9 | . | . | 6 | 4 | . | . | . | . | 10 | 1.4"));
  ui.type(1103, "3").click(OK);
  askForFile().click(OK);
  PeriodAbsentTardyCheckCommand();
  EXPECT_THAT(written(),
              HasSubstr("\r>= 3.0 excused absences total" + std::string(11, '\t') + "Period checked: All\t\r"));
  EXPECT_THAT(written(), EndsWith("Ave Days\rBerg, Jo\t102\t9\t0\t0\t6\t4\t0\t0\t0\t0\t10\t1.429\r"));
  ui.type(1103, "90").click(OK).answer("No students matched the selection criteria.");
  PeriodAbsentTardyCheckCommand();
}

TEST_F(PeriodReports, OfTeachersTakeNoMoreStatementsForMoreOfThem) {
  const auto statements = [&](int teachers) {
    for (int n = 0; n < teachers; ++n) CurrentAdminInfo->TeacherNames[n] = "Olson";
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_Teachers(errors, *CurrentAdminInfo)));
    int count = 0;
    sqlFault = [&](std::string_view) { return ++count < 0; };
    ui.type(1101, "5").click(OK);
    print();
    LunchCountByTeacherCommand();
    sqlFault = {};
    return count;
  };
  EXPECT_EQ(statements(1), statements(100));
}

TEST_F(PeriodReports, OfAStudentHaveTotalsAndAreExported) {
  ui.click(2401).type(1101, "102").type(1102, "102").click(OK);
  print();
  PeriodReportForAStudentCommand();
  EXPECT_THAT(page(0), Contains("Abs Ex | . | . | 4 | 4 | . | . | . | ."));
  ui.type(1101, "101").type(1102, "103").click(OK);
  askForHtml();
  PeriodReportForAStudentCommand();
  EXPECT_THAT(written(), HasSubstr("size='2'>  4</center></td>\r"));
  EXPECT_THAT(written(), HasSubstr("</blockquote>\r<br>\r<b>Reasons:</b>"));
  ui.system("file", file.string());
  EXPECT_TRUE(ExportPeriodAttendanceForAllStudents());
  EXPECT_THAT(written(), HasSubstr("Period 7\t\rTue 09/05/17\t102\tBerg, Jo\t"));
  EXPECT_THAT(written(), HasSubstr("\tT U  0\t \tA E  1\tA E  1\t \t \t \t \t\r"));
}
}  // namespace
