#pragma once
// Counts attendance: for reports, report cards and lists, and for the states, which have rules of their own.
#include <array>
#include <functional>
#include <optional>

#include "attendance/special_days.h"
#include "platform/text.h"

class StudentRun;

// clang-format off
// Indexes in AttendanceTotals: half days, except Nonmember and those named Days. Exc: excused, Unx: unexcused.
struct TotalOf {
  enum : std::size_t {
    Nonmember, TardyAmExc, TardyPmExc, AbsentAmExc, AbsentPmExc, TardyAmUnx, TardyPmUnx, AbsentAmUnx, AbsentPmUnx,
    DaysAbsentExc = 10, DaysAbsentUnx, DaysAbsent, TardiesExc, TardiesUnx, Tardies, PresentAm, PresentPm
  };
};
// Indexes in a TallyRow. A half day without school counts as neither present nor absent.
struct TallyOf {
  enum : std::size_t {
    NonmemberDays, DaysAbsentExc, DaysAbsentUnx, DaysAbsent, TardiesExc, TardiesUnx, Tardies, DaysPresent
  };
};
// clang-format on

using AttendanceTotals = std::array<double, 19>;
AttendanceTotals AccumulateAttendanceTotals(const AttendanceRec&, DayRange);
// For a single day's totals: tardy AM, tardy PM, absent AM, absent PM. 0: no, 1: excused, 2: unexcused.
std::array<std::uint8_t, 4> halfMarks(const AttendanceTotals&);

// As the states count: a day without school is not a membership day, and a half-day absence may count as a whole day.
struct MembershipDays {
  double member = 0, present = 0;  // member - present: absent
  int absentUnexcused = 0;         // whole days
};
enum class HalfAbsence { Half, Whole, WholeOnHalfDays };  // WholeOnHalfDays: when the other half has no school
MembershipDays CountMembership(AttendanceRec, int buildingIndex, int gradeColumn, DayRange, HalfAbsence);
inline MembershipDays ComputeReportAttendanceDays(const AttendanceRec& r, int buildingIndex, int gradeColumn,
                                                  DayRange days) {
  return CountMembership(r, buildingIndex, gradeColumn, days, HalfAbsence::WholeOnHalfDays);
}

using TallyRow = std::array<double, 8>;
using GradeTally = std::array<TallyRow, 20>;  // by GradeLevelIndex; the last is their sum

struct CodeRanges {
  IntRange county, transported, resident;
};
struct TallyOptions {
  DayRange days;
  std::optional<CodeRanges> codes;  // students outside them are not counted
  int ethnicChoice = 1;             // 1: everybody, 2 to 6: the races 1 to 5
};
struct StudentFigures {
  TallyRow values{};
  int gradeRow = 0;
  int lastLocation = 0;  // the code of the first entry, if the year's changes begin with one
};

// Counts students of the open buildings, except those left out of attendance. Call LoadSpecialAttAllGrades first.
class AttendanceTally {
 public:
  // Uses the run's attendance, if it has any, and otherwise reads it. None: the user has been told.
  static std::optional<AttendanceTally> load(const TallyOptions&, const StudentRun* = nullptr);
  // Uses records that the caller has. Null: none is known, and the student is not counted.
  using RecordOf = std::function<const AttendanceRec*(int recordNumber)>;
  AttendanceTally(const TallyOptions& options, RecordOf recordOf) : options_(options), recordOf_(std::move(recordOf)) {}

  std::optional<StudentFigures> student(int recordNumber, std::optional<DayRange> = {}) const;  // none: not counted
  GradeTally all() const;

 private:
  TallyOptions options_;
  RecordOf recordOf_;
};
