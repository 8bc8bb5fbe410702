#pragma once
// Counting attendance: for reports, report cards and lists, and for the states, who have rules of their own.
#include <array>
#include <functional>
#include <optional>

#include "attendance/special_days.h"
#include "platform/text.h"

class StudentRun;

// clang-format off
// The places in AttendanceTotals: half days, but for Nonmember and those called days. Exc: excused, Unx: unexcused.
struct TotalOf {
  enum : std::size_t {
    Nonmember, TardyAmExc, TardyPmExc, AbsentAmExc, AbsentPmExc, TardyAmUnx, TardyPmUnx, AbsentAmUnx, AbsentPmUnx,
    DaysAbsentExc = 10, DaysAbsentUnx, DaysAbsent, TardiesExc, TardiesUnx, Tardies, PresentAm, PresentPm
  };
};
// The places in a TallyRow. A half day without school is neither one of presence nor of absence.
struct TallyOf {
  enum : std::size_t {
    NonmemberDays, DaysAbsentExc, DaysAbsentUnx, DaysAbsent, TardiesExc, TardiesUnx, Tardies, DaysPresent
  };
};
// clang-format on

using AttendanceTotals = std::array<double, 19>;
AttendanceTotals AccumulateAttendanceTotals(const AttendanceRec&, DayRange);
// Of a single day's totals: tardy in the morning, in the afternoon, absent likewise. 0: not, 1: excused, 2: unexcused.
std::array<std::uint8_t, 4> halfMarks(const AttendanceTotals&);

// As the states count: a day without school is no membership day, and half a day of absence may count as a whole one.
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

// Counts students of the open buildings, without those who are left out of attendance. LoadSpecialAttAllGrades first.
class AttendanceTally {
 public:
  // Everybody's attendance is that of the run, if it has any, or else it is read. None: the user has been told.
  static std::optional<AttendanceTally> load(const TallyOptions&, const StudentRun* = nullptr);
  // With the records that the caller has. Null: none is known, and the student is not counted.
  using RecordOf = std::function<const AttendanceRec*(int recordNumber)>;
  AttendanceTally(const TallyOptions& options, RecordOf recordOf) : options_(options), recordOf_(std::move(recordOf)) {}

  std::optional<StudentFigures> student(int recordNumber, std::optional<DayRange> = {}) const;  // none: not counted
  GradeTally all() const;

 private:
  TallyOptions options_;
  RecordOf recordOf_;
};
