#pragma once
// Who missed class periods, and how often: for student lists and for letters to parents.
#include <array>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/Sql_Students.h"

// The choices are numbered from 1, as in stored lists and forms.
struct PeriodAttendanceCriterion {
  enum : std::int16_t { Absences = 1, Tardies, AbsencesOrTardies };
  enum : std::int16_t { AtMost = 1, AtLeast, Exactly };
  enum : std::int16_t { Excused = 1, Unexcused, Both };
  enum : std::int16_t { Total = 1, ForAPeriod };
  enum : std::int16_t { AllPeriods = 1, PeriodZero };
  using ReasonFlags = std::array<bool, 100>;
  static constexpr ReasonFlags AllReasons = [] {
    ReasonFlags all;
    all.fill(true);
    return all;
  }();

  std::int32_t FromDay = 1, ToDay = 1;  // both are included
  std::int16_t Kind = Absences;
  std::int16_t LessGreaterChoice = AtLeast;
  double NumberValue = 0;
  std::int16_t ExcusedChoice = Excused;
  std::int16_t SectionChoice = AllPeriods;  // or PeriodZero plus the one period
  std::int16_t TotalChoice = Total;
  ReasonFlags Reasons = AllReasons;
  // What a form prints. These don't change what is counted.
  bool HasFormOptions = false, IncludeStudentDetail = true, IncludeSummary = true, OnlyCountFullDays = false;

  void putInOrder() {
    if (FromDay > ToDay) std::swap(FromDay, ToDay);
  }
  bool hasReason(int reason) const { return reason < std::ssize(Reasons) && Reasons[static_cast<std::size_t>(reason)]; }
  bool operator==(const PeriodAttendanceCriterion&) const = default;
};

// Loads the year's marks that count, sorted by day; at a district login, every building's. Marks on days when the
// student was not a member, or had no school, don't count. Absences on a day that the office has excused are excused.
// None: the user has been told.
std::optional<std::vector<PeriodAttendanceRow>> LoadCountedPeriods();

class PeriodMarks {  // the same, by student
 public:
  static std::optional<PeriodMarks> load();                     // none: the user has been told
  explicit PeriodMarks(std::vector<PeriodAttendanceRow> = {});  // sorted by day
  std::span<const PeriodAttendanceRow> of(std::uint32_t stuRefNum, int fromDay, int toDay) const;

 private:
  std::unordered_map<std::uint32_t, std::vector<PeriodAttendanceRow>> days_;
};

bool PAList_DaysInBounds(const PeriodAttendanceCriterion&);  // for a stored one; false: the user has been told

using PeriodCounts = std::array<int, 10>;  // days for each period; 0 for periods that were not asked for
PeriodCounts PAList_Get(const PeriodMarks&, const PeriodAttendanceCriterion&, std::uint32_t stuRefNum);
// True: a student of the open building, not left out of attendance, has counts that meet the criterion.
bool PAList_Find(const PeriodMarks&, const PeriodAttendanceCriterion&, const StudentSummaryRecord&);

int PAList_Total(const PeriodCounts&);
std::string PAList_DaysText(const PeriodCounts&);  // "0.3" school days; period 0 does not count

// Describe a criterion, for headings.
std::string PAList_KindText(const PeriodAttendanceCriterion&);        // "Absent/Tardy"
std::string PAList_ComparisonText(const PeriodAttendanceCriterion&);  // ">=2.0"
std::string PAList_ExcusedText(const PeriodAttendanceCriterion&);     // "Exc/Unexc"
std::string PAList_PeriodText(const PeriodAttendanceCriterion&);      // "All", "3"
std::string PAList_ReasonsText(const PeriodAttendanceCriterion&);     // "All", "0,3"
