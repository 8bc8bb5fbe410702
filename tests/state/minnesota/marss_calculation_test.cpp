#include "state/minnesota/calculation/marss_calculation.h"

#include "marss_school.h"
#include "state/minnesota/calculation/calculate_attendance.h"

namespace {
using MarssCalculation = MarssSchool;

template <class Change>
MarssStatusLine with(MarssStatusLine line, Change change) {
  change(line);
  return line;
}

TEST_F(MarssCalculation, LinesEndAndAreCountedByAttendance) {
  struct Figures {
    int end, code, member, tenthsAttended;
    bool operator==(const Figures&) const = default;
  };
  struct Case {
    const char* name;
    Lines lines;
    std::vector<Figures> expected;
    IntRange away = {0, -1};
    const char* finding = nullptr;
  };
  const Case cases[] = {
      {"all year", {line(1, 0)}, {{175, 40, 173, 1725}}},
      {"a senior", {line(1, 0, grade12)}, {{175, 8, 175, 1745}}},
      {"a code stays", {with(line(1, 0), [](auto& l) { l.StatusEndCode = 9; })}, {{175, 9, 173, 1725}}},
      {"its drop was taken back", {with(line(1, 90), [](auto& l) { l.StatusEndCode = 4; })}, {{175, 40, 173, 1725}}},
      {"left", {line(1, 0)}, {{90, 4, 88, 875}}, {91, 255}},
      {"half days count whole", {line(1, 0, 1)}, {{175, 40, 175, 1740}}},
      {"but not in KG", {line(1, 0, 6)}, {{175, 40, 175, 1745}}},
      {"grade 21", {line(1, 0, 19)}, {{175, 40, 175, 1745}}},
      {"homebound", {with(line(1, 0), [](auto& l) { l.IsHomeBound = true; })}, {{175, 40, 173, 0}}},
      {"category 24", {with(line(1, 0), [](auto& l) { l.StateAidCategory = 24; })}, {{175, 40, 173, 0}}},
      {"by hours", {with(line(1, 0, 4), [](auto& l) { l.PercentEnrolled = 999; })}, {{175, 40, 0, 0}}},
      {"followed by preschool",
       {line(1, 50), with(line(51, 0), [](auto& l) { l.StateAidCategory = 42; })},
       {{50, 0, 48, 475}, {0, 0, 0, 0}}},
      {"came back", {line(1, 50), line(61, 0)}, {{50, 0, 48, 475}, {175, 40, 115, 1150}}, {51, 60}},
      {"away in the range", {line(1, 0)}, {{175, 40, 0, 0}}, {51, 51}, "Record 1 was not calculated."},
      {"a gap", {line(1, 50), line(61, 0)}, {{50, 0, 48, 475}, {175, 40, 115, 1150}}, {0, -1}, "Attendance and Mem"}};
  CurrentAdminInfo->SchoolData = schoolData;
  CurrentAdminInfo->SchoolData.Lines[1].KindergartenIndicator = 'A';
  CurrentAdminInfo->SchoolData.Lines[6].KindergartenIndicator = 'A';
  CurrentAdminInfo->SpecialDaysGrid[20][grade9] = CurrentAdminInfo->SpecialDaysGrid[21][grade9] = 3;
  for (Case c : cases) {
    SCOPED_TRACE(c.name);
    AttendanceRec attendance{.AttCodes = {214, 104}};
    attendance.AttendanceValue[9] = ComposeAttDayCode({AbsE, Pres});
    for (int day = c.away.low; day <= c.away.high; ++day) attendance.AttendanceValue[day - 1] = NonmemberDay;
    const std::vector<std::string> findings = marss::calculateLines(c.lines, attendance, 1);
    std::vector<Figures> figures;
    for (const auto& l : c.lines)
      figures.push_back({l.StatusEndDate, l.StatusEndCode, l.MembershipDays, l.DaysAttended});
    EXPECT_EQ(figures, c.expected);
    ASSERT_EQ(findings.size(), c.finding ? 1u : 0u);
    EXPECT_TRUE(!c.finding || findings[0].starts_with(c.finding));
  }
}

TEST_F(MarssCalculation, StoresEverybodyOrNobodyAndLogs) {
  Pupil away = pupil(2, "Berg"), leftOut = pupil(3, "Dahl");
  away.attendance.AttendanceValue[50] = NonmemberDay;
  leftOut.summary.IsLeftOutOfStateReports = true;
  for (const Pupil& each : {pupil(1, "Olson"), away, leftOut}) store(each);

  sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); };
  ui.answer("recalculate marss information", "Yes").answer("Error writing to MARSS file.");
  CalcAttendanceMembershipDialog();
  sqlFault = {};
  SqlFault_EachStatementTold(
      ui, [] { return marss::calculateAllStudents().has_value(); },
      [](int n) { EXPECT_EQ(linesOf(1), Lines{line(1, 0)}) << n; });

  ui.answer("recalculate", "Yes").check([&] { EXPECT_EQ(ui.rows(2601).at(0), "Student 2  Berg, Jo:"); }).click(OK);
  CalcAttendanceMembershipDialog();
  EXPECT_EQ(linesOf(1).at(0).MembershipDays, 175);
  EXPECT_EQ(linesOf(3), Lines{line(1, 0)});

  schoolData.YearCapture = 0;
  storeSchoolData();
  ui.answer("recalculate", "Yes").answer("Please set the End of Year Day # using MARSS->DATA->EDIT SCHOOL DATA.");
  CalcAttendanceMembershipDialog();
}
}  // namespace
