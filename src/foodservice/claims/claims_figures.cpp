#include "foodservice/claims/claims_figures.h"

#include "attendance/attendance_tally.h"
#include "foodservice/claims/sales.h"
#include "foodservice/lunch_ledger.h"
#include "platform/alerts.h"
#include "platform/days.h"
#include "platform/progress.h"
#include "session/school_calendar.h"
#include "session/student_index.h"

namespace foodservice {
namespace {
bool isInGrades(int grade, const LunchReport& report) {
  const IntRange grades = GetPricingGroupGrades(report.group, report.prices);
  return grade >= grades.low && grade <= grades.high;
}

void ComputeClaimsAttendance(const LunchReport& report, DayRange days, const std::vector<AttendanceRec>& records,
                             ClaimsFigures& figures) {
  const AttendanceTally tally({.days = days}, [&](int student) { return &records[static_cast<std::size_t>(student)]; });
  std::array<std::array<double, GradeLevels.size()>, MaxBuildings> attended{};
  std::array<std::array<bool, GradeLevels.size()>, MaxBuildings> hasMembers{};
  double attendedByAll = 0, mostSchoolDays = 0;
  for (std::size_t n = 1; n < MemoryList.size(); ++n) {
    const int building = BuildingIndexOfNumber(MemoryList[n].DbBuildingNumber);
    if (building < 0 || !isInGrades(MemoryList[n].Grade, report)) continue;
    const std::optional<StudentFigures> student = tally.student(static_cast<int>(n));
    if (!student) continue;
    const double present = student->values[TallyOf::DaysPresent];
    const auto level = static_cast<std::size_t>(student->gradeRow);
    attended[static_cast<std::size_t>(building)][level] += present;
    attendedByAll += present;
    hasMembers[static_cast<std::size_t>(building)][level] |= present + student->values[TallyOf::DaysAbsent] != 0;
  }
  for (std::size_t level = 0; level < GradeLevels.size(); ++level)
    for (std::size_t building = 1; building < static_cast<std::size_t>(BuildingCount); ++building) {
      if (!BuildingSelectedFlags[building] || !hasMembers[building][level]) continue;
      GradeAttendance grade{static_cast<int>(building), static_cast<int>(level), attended[building][level], 0};
      const SpecialDayCounts special = TallySpecialDaysByBuildingGrade(grade.building, grade.level, days);
      grade.schoolDays = days.last - days.first + 1 - special.noSchool - special.halfDays / 2.0;
      figures.grades.push_back(grade);
      figures.uniformCalendar &= grade.schoolDays == figures.grades.front().schoolDays;
      mostSchoolDays = std::max(mostSchoolDays, grade.schoolDays);
    }
  if (mostSchoolDays > 0) figures.averageDailyAttendance = attendedByAll / mostSchoolDays;
}

bool TallyClaimsServed(const LunchReport& report, ClaimsFigures& figures) {
  return forEachSale(report.start, report.end, [&](const LunchRow& row, int student) {
    const bool inBuilding = student
                                ? report.takesBuilding(MemoryList[static_cast<std::size_t>(student)].DbBuildingNumber)
                                : report.allBuildings();
    if (!inBuilding || !isMealServed(row.type) || (report.groups() > 1 && !ItemInPricingGroup(row, report.group)))
      return;
    const SoldItem item = *soldItem(row.type);
    ByPrice& day = figures.served[item.time][Day_Start(row.date)];
    if (IsStudentMealItem(row.type)) ++day[static_cast<std::size_t>(item.slot)];
  });
}

void CountEligibleByStatus(const LunchReport& report, const SchoolCalendar& calendar,
                           const std::vector<AttendanceRec>& records, const LunchLedger& statuses,
                           ClaimsFigures& figures) {
  std::vector<std::pair<std::size_t, Seconds1904>> days;  // day numbers from 0, with dates
  for (int day = 1; day <= SchoolDayCount; ++day)
    if (const Seconds1904 date = Day_Start(calendar.date(day));
        report.inRange(date) && figures.eligible.try_emplace(date).second)
      days.emplace_back(day - 1, date);

  for (std::size_t n = 1; n < MemoryList.size(); ++n) {
    const StudentSummaryRecord& student = MemoryList[n];
    const AdminInfoRecord* building = AdminInfoOfBuilding(BuildingIndexOfNumber(student.DbBuildingNumber));
    if (!building || !IsActiveGradeStudentInBuilding(student) || student.IsLeftOutOfAttendance ||
        !report.takesBuilding(student.DbBuildingNumber) || !isInGrades(student.Grade, report))
      continue;
    const std::span<const LunchRow> changes = statuses.of(student);
    const auto level = static_cast<std::size_t>(GradeLevelIndex(student));
    for (const auto& [day, date] : days) {
      if (building->SpecialDaysGrid[day][level] == NoSchool || !isMemberDay(records[n].AttendanceValue[day])) continue;
      const char status = statusLetter(statusOn(changes, date, 'P'));
      if (status != 'A') ++figures.eligible[date][status == 'F' ? FreeMeal : status == 'R' ? ReducedMeal : PaidMeal];
    }
  }
}
}  // namespace

int servingDay(const SchoolCalendar& calendar, Seconds1904 date) {
  const int day = calendar.onOrAfter(date);
  return calendar.date(day) && Day_Start(calendar.date(day)) == Day_Start(date) ? day : 0;
}

std::optional<ClaimsFigures> tallyClaims(const LunchReport& report, const SchoolCalendar& calendar) {
  const DayRange days{servingDay(calendar, report.start) - 1, servingDay(calendar, report.end) - 1};
  const Progress progress("Analyzing...", 1);
  const OneMoment together;
  ClaimsFigures figures;
  std::vector<AttendanceRec> records;
  if (!InMem_InitAttendanceMem(records) || !TallyClaimsServed(report, figures)) return {};
  const std::optional<LunchLedger> statuses = LunchLedger::load(LunchLedger::Students | LunchLedger::StatusNotes);
  if (!statuses) return {};
  records.resize(MemoryList.size());
  ComputeClaimsAttendance(report, days, records, figures);
  CountEligibleByStatus(report, calendar, records, *statuses, figures);
  return figures;
}

}  // namespace foodservice
