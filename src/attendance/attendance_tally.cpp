#include "attendance/attendance_tally.h"

#include "session/student_index.h"
#include "students/runs/student_run.h"

namespace {
// Where a half day is counted besides PresentAm and PresentPm.
constexpr auto amPlace =
    ByMark<std::size_t>({0, TotalOf::AbsentAmExc, TotalOf::AbsentAmUnx, TotalOf::TardyAmExc, TotalOf::TardyAmUnx, 0});
constexpr auto pmPlace =
    ByMark<std::size_t>({0, TotalOf::AbsentPmExc, TotalOf::AbsentPmUnx, TotalOf::TardyPmExc, TotalOf::TardyPmUnx, 0});
constexpr bool isAbsent(Mark mark) { return mark == AbsE || mark == AbsU; }

// A half day without school does not count as present, and makes a nonmember's days half a day less.
void leaveOutSpecialDays(const SpecialDaysGrid& grid, int gradeColumn, DayRange days, const AttendanceRec& record,
                         AttendanceTotals& t) {
  for (int n = days.first; n <= days.last; ++n) {
    const auto day = static_cast<std::size_t>(n);
    const std::uint8_t special = grid[day][static_cast<std::size_t>(gradeColumn)];
    if (special == NoSchool)
      t[TotalOf::Nonmember] -= 1;
    else if (special == NoMorning || special == NoAfternoon) {
      if (isMemberDay(record.AttendanceValue[day]))
        t[special == NoMorning ? TotalOf::PresentAm : TotalOf::PresentPm] -= 1;
      else
        t[TotalOf::Nonmember] -= 0.5;
    }
  }
}

// Gives the other half of the day the mark of the half that the student missed.
std::uint8_t wholeDay(std::uint8_t code) {
  const auto [am, pm] = halvesOf(code);
  if (isAbsent(am) == isAbsent(pm)) return code;
  const Mark missed = isAbsent(am) ? am : pm;
  return ComposeAttDayCode({missed, missed});
}

// Gives the half without school the mark of the other half.
std::uint8_t likeHeldHalf(std::uint8_t code, std::uint8_t special) {
  const Mark held = special == NoMorning ? halvesOf(code).pm : halvesOf(code).am;
  return ComposeAttDayCode({held, held});
}

bool counts(const TallyOptions& options, const StudentSummaryRecord& s) {
  const auto within = [](const IntRange& range, int n) { return n >= range.low && n <= range.high; };
  if (!IsActiveGradeStudentInBuilding(s) || s.IsLeftOutOfAttendance) return false;
  if (const auto& codes = options.codes; codes)
    if (!within(codes->county, s.County) || !within(codes->transported, s.Transported) ||
        !within(codes->resident, s.ResidentStatus))
      return false;
  return options.ethnicChoice == 1 || (s.Race ? s.Race : 5) == options.ethnicChoice - 1;
}
}  // namespace

AttendanceTotals AccumulateAttendanceTotals(const AttendanceRec& record, DayRange days) {
  AttendanceTotals t{};
  days = DaysInYear(days);
  for (int day = days.first; day <= days.last; ++day) {
    const auto [am, pm] = halvesOf(record.AttendanceValue[static_cast<std::size_t>(day)]);
    if (am == Nonm) {
      ++t[TotalOf::Nonmember];
      continue;
    }
    if (am != Pres) ++t[amPlace[am]];
    if (pm != Pres) ++t[pmPlace[pm]];
    if (!isAbsent(am)) ++t[TotalOf::PresentAm];
    if (!isAbsent(pm)) ++t[TotalOf::PresentPm];
  }
  t[TotalOf::DaysAbsentExc] = (t[TotalOf::AbsentAmExc] + t[TotalOf::AbsentPmExc]) / 2;
  t[TotalOf::DaysAbsentUnx] = (t[TotalOf::AbsentAmUnx] + t[TotalOf::AbsentPmUnx]) / 2;
  t[TotalOf::DaysAbsent] = t[TotalOf::DaysAbsentExc] + t[TotalOf::DaysAbsentUnx];
  t[TotalOf::TardiesExc] = t[TotalOf::TardyAmExc] + t[TotalOf::TardyPmExc];
  t[TotalOf::TardiesUnx] = t[TotalOf::TardyAmUnx] + t[TotalOf::TardyPmUnx];
  t[TotalOf::Tardies] = t[TotalOf::TardiesExc] + t[TotalOf::TardiesUnx];
  return t;
}

std::array<std::uint8_t, 4> halfMarks(const AttendanceTotals& t) {
  const auto mark = [&](std::size_t excused, std::size_t unexcused) {
    return static_cast<std::uint8_t>(t[excused] + 2 * t[unexcused]);
  };
  return {mark(TotalOf::TardyAmExc, TotalOf::TardyAmUnx), mark(TotalOf::TardyPmExc, TotalOf::TardyPmUnx),
          mark(TotalOf::AbsentAmExc, TotalOf::AbsentAmUnx), mark(TotalOf::AbsentPmExc, TotalOf::AbsentPmUnx)};
}

MembershipDays CountMembership(AttendanceRec record, int buildingIndex, int gradeColumn, DayRange days,
                               HalfAbsence halves) {
  const AdminInfoRecord* building = AdminInfoOfBuilding(buildingIndex);
  if (!building) return {};
  MembershipDays result;
  days = DaysInYear(days);
  for (int n = days.first; n <= days.last; ++n) {
    const auto day = static_cast<std::size_t>(n);
    std::uint8_t& code = record.AttendanceValue[day];
    const std::uint8_t special = building->SpecialDaysGrid[day][static_cast<std::size_t>(gradeColumn)];
    if (special == NoSchool)
      code = NonmemberDay;
    else if (halves == HalfAbsence::Whole)
      code = wholeDay(code);
    else if (halves == HalfAbsence::WholeOnHalfDays && (special == NoMorning || special == NoAfternoon))
      code = likeHeldHalf(code, special);
    if (halvesOf(code) == Halves{AbsU, AbsU}) ++result.absentUnexcused;
  }
  const AttendanceTotals t = AccumulateAttendanceTotals(record, days);
  result.present = (t[TotalOf::PresentAm] + t[TotalOf::PresentPm]) / 2;
  result.member = result.present + t[TotalOf::DaysAbsent];
  return result;
}

std::optional<AttendanceTally> AttendanceTally::load(const TallyOptions& options, const StudentRun* run) {
  if (run && run->has(Rows::Attendance))
    return AttendanceTally(options, [run](int recordNumber) { return run->at(recordNumber).attendance; });
  std::vector<AttendanceRec> records;
  if (!InMem_InitAttendanceMem(records)) return {};
  return AttendanceTally(options, [records = std::move(records)](int recordNumber) {
    const auto place = static_cast<std::size_t>(recordNumber);
    return place < records.size() ? &records[place] : nullptr;
  });
}

std::optional<StudentFigures> AttendanceTally::student(int recordNumber, std::optional<DayRange> own) const {
  if (!MemList_IsValidIndex(recordNumber)) return {};
  const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(recordNumber)];
  const AttendanceRec* stored = counts(options_, student) ? recordOf_(recordNumber) : nullptr;
  if (!stored) return {};
  StudentFigures figures;
  figures.gradeRow = GradeLevelIndex(student);
  figures.lastLocation = stored->AttCodes[0] >= 200 ? stored->AttCodes[0] - 200 : stored->LastLocation;
  const AdminInfoRecord* building = AdminInfoOfBuilding(BuildingIndexOfNumber(student.DbBuildingNumber));
  if (!building) return figures;

  const DayRange days = DaysInYear(own.value_or(options_.days));
  AttendanceRec record = *stored;
  ApplySpecialDays(building->SpecialDaysGrid, figures.gradeRow, days, record);
  AttendanceTotals t = AccumulateAttendanceTotals(record, days);
  leaveOutSpecialDays(building->SpecialDaysGrid, figures.gradeRow, days, record, t);
  figures.values = {t[TotalOf::Nonmember],     t[TotalOf::DaysAbsentExc],
                    t[TotalOf::DaysAbsentUnx], t[TotalOf::DaysAbsent],
                    t[TotalOf::TardiesExc],    t[TotalOf::TardiesUnx],
                    t[TotalOf::Tardies],       (t[TotalOf::PresentAm] + t[TotalOf::PresentPm]) / 2};
  return figures;
}

GradeTally AttendanceTally::all() const {
  GradeTally tally{};
  for (int n = 1; n < static_cast<int>(MemoryList.size()); ++n) {
    const auto figures = student(n);
    if (!figures) continue;
    for (std::size_t value = 0; value < figures->values.size(); ++value)
      for (const std::size_t row : {static_cast<std::size_t>(figures->gradeRow), tally.size() - 1})
        tally[row][value] += figures->values[value];
  }
  return tally;
}
