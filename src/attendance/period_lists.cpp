#include "attendance/period_lists.h"

#include <algorithm>
#include <numeric>

#include "attendance/special_days.h"
#include "platform/alerts.h"
#include "session/admin_info.h"
#include "session/student_index.h"
#include "sql/tables/attendance_days.h"
#include "students/records/attendance_record.h"

namespace {
using Criterion = PeriodAttendanceCriterion;

bool counts(const Criterion& c, int mark, int reason) {
  const bool absent = mark & PeriodAbsent, excused = mark & PeriodExcused;
  return (mark & PeriodMarked) && c.hasReason(reason) &&
         c.Kind != (absent ? Criterion::Tardies : Criterion::Absences) &&
         (c.ExcusedChoice == Criterion::Both || excused == (c.ExcusedChoice == Criterion::Excused));
}

bool asksFor(const Criterion& c, std::size_t period) {
  const int n = static_cast<int>(period);
  return c.SectionChoice == Criterion::AllPeriods ? n <= LastPeriodNumber
                                                  : n == c.SectionChoice - Criterion::PeriodZero;
}

bool compares(const Criterion& c, int count) {
  if (c.LessGreaterChoice == Criterion::AtMost) return count <= c.NumberValue;
  return c.LessGreaterChoice == Criterion::Exactly ? count == c.NumberValue : count >= c.NumberValue;
}

bool hadSchool(const SpecialDaysGrid& grid, const PeriodAttendanceRow& row) {
  const int student = MemList_FindStudent(row.StuRefNum);
  if (!student) return true;
  const int column = GradeLevelIndex(MemoryList[static_cast<std::size_t>(student)]);
  return grid[static_cast<std::size_t>(row.DayNum - 1)][static_cast<std::size_t>(column)] != NoSchool;
}

// An absence that a teacher has marked has no reason. It becomes excused if the office has excused the day, or the half
// that was missed.
void excuse(MarkedDayRow& row, Halves day) {
  const bool isExcused = (day.am == AbsE || day.pm == AbsE) && day.am != AbsU && day.pm != AbsU;
  if (!row.DayCode || halvesOf(row.DayCode) == day || !isExcused) return;
  for (std::size_t period = 0; period < row.Attend.size(); ++period)
    if ((row.Attend[period] & PeriodAbsent) && !row.Reason[period]) row.Attend[period] |= PeriodExcused;
}

Rc readCounted(SqlErrorList& e, const SpecialDaysGrid& grid, std::vector<PeriodAttendanceRow>& counted) {
  std::vector<MarkedDayRow> rows;
  std::vector<AttendanceDayRow> days;
  Rc rc = SqlFetchAll_PeriodAttendance(e, rows);
  if (SqlSucceeded(rc)) rc = SqlFetchCodesOfMarkedDays(e, days);
  const auto place = [](const AttendanceDayRow& day) { return std::pair(day.StuRefNum, day.DayNumber); };
  for (MarkedDayRow& row : rows) {
    const auto day = std::ranges::lower_bound(days, std::pair(row.StuRefNum, row.DayNum), {}, place);
    const bool isFound = day != days.end() && place(*day) == std::pair(row.StuRefNum, row.DayNum);
    const std::uint8_t code = isFound ? day->AttendanceValue : std::uint8_t{};
    if (!isMemberDay(code) || !hadSchool(grid, row)) continue;
    excuse(row, halvesOf(code));
    counted.push_back(row);
  }
  return rc;
}

const char* wordOf(int choice, const std::array<const char*, 3>& words, const char* other) {
  return choice >= 1 && choice <= 3 ? words[static_cast<std::size_t>(choice - 1)] : other;
}
}  // namespace

std::optional<std::vector<PeriodAttendanceRow>> LoadCountedPeriods() {
  if (!LoadSpecialAttAllGrades()) return {};
  SqlErrorList e;
  std::vector<PeriodAttendanceRow> rows;
  const Rc rc = ReadOfOpenBuildings(
      [&](AdminInfoRecord& building, int) { return readCounted(e, building.SpecialDaysGrid, rows); });
  std::ranges::stable_sort(rows, {}, &PeriodAttendanceRow::DayNum);
  if (!SqlSucceededOrTold(rc, e, "Error reading period attendance record.")) return {};
  return rows;
}

std::optional<PeriodMarks> PeriodMarks::load() {
  auto rows = LoadCountedPeriods();
  return rows ? std::optional(PeriodMarks(std::move(*rows))) : std::nullopt;
}

PeriodMarks::PeriodMarks(std::vector<PeriodAttendanceRow> rows) {
  for (const PeriodAttendanceRow& row : rows) days_[row.StuRefNum].push_back(row);
}

std::span<const PeriodAttendanceRow> PeriodMarks::of(std::uint32_t stuRefNum, int fromDay, int toDay) const {
  const auto found = days_.find(stuRefNum);
  if (found == days_.end() || toDay < fromDay) return {};
  return {std::ranges::lower_bound(found->second, fromDay, {}, &PeriodAttendanceRow::DayNum),
          std::ranges::upper_bound(found->second, toDay, {}, &PeriodAttendanceRow::DayNum)};
}

bool PAList_DaysInBounds(const Criterion& c) {
  const auto outside = [](int day) { return day < 1 || day > SchoolDayCount; };
  if (!outside(c.FromDay) && !outside(c.ToDay)) return true;
  WarningBox(outside(c.FromDay) ? "Beginning day is out of bounds." : "Ending day is out of bounds.");
  return false;
}

PeriodCounts PAList_Get(const PeriodMarks& marks, const Criterion& c, std::uint32_t stuRefNum) {
  PeriodCounts days{};
  for (const PeriodAttendanceRow& day : marks.of(stuRefNum, c.FromDay, c.ToDay))
    for (std::size_t period = 0; period < days.size(); ++period)
      days[period] += asksFor(c, period) && counts(c, day.Attend[period], day.Reason[period]);
  return days;
}

bool PAList_Find(const PeriodMarks& marks, const Criterion& c, const StudentSummaryRecord& s) {
  if (!IsActiveGradeStudentInBuilding(s) || s.IsLeftOutOfAttendance) return false;
  const PeriodCounts days = PAList_Get(marks, c, s.StuRefNum);
  if (c.TotalChoice == Criterion::Total) return compares(c, PAList_Total(days));
  for (std::size_t period = 0; c.TotalChoice == Criterion::ForAPeriod && period < days.size(); ++period)
    if (asksFor(c, period) && compares(c, days[period])) return true;
  return false;
}

int PAList_Total(const PeriodCounts& days) { return std::accumulate(days.begin(), days.end(), 0); }

std::string PAList_DaysText(const PeriodCounts& days) {
  const int periods = std::max<int>(1, LastPeriodNumber);
  return Num_DecimalText((20 * (PAList_Total(days) - days[0]) + periods) / (2 * periods), 1);
}

std::string PAList_KindText(const Criterion& c) {
  return wordOf(c.Kind, {"Absent", "Tardy", "Absent/Tardy"}, "Absent");
}

std::string PAList_ComparisonText(const Criterion& c) {
  return Fmt("%s%.1f", wordOf(c.LessGreaterChoice, {"<=", ">=", "="}, ">="), c.NumberValue);
}

std::string PAList_ExcusedText(const Criterion& c) {
  return wordOf(c.ExcusedChoice, {"Excused", "Unexcused", "Exc/Unexc"}, "Unknown E/U");
}

std::string PAList_PeriodText(const Criterion& c) {
  return c.SectionChoice == Criterion::AllPeriods ? "All" : std::to_string(c.SectionChoice - Criterion::PeriodZero);
}

std::string PAList_ReasonsText(const Criterion& c) {
  if (c.Reasons == Criterion::AllReasons) return "All";
  std::string text;
  for (std::size_t n = 0; n < c.Reasons.size(); ++n)
    if (c.Reasons[n]) text += (text.empty() ? "" : ",") + std::to_string(n);
  return text;
}
