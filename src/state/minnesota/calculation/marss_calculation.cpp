#include "state/minnesota/calculation/marss_calculation.h"

#include <algorithm>
#include <ranges>

#include "attendance/attendance_tally.h"
#include "session/admin_info.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "state/minnesota/marss_values.h"

namespace marss {
namespace {
constexpr int graduatedByPlan = 9, endOfReporting = 99;  // status end codes
constexpr int aidWithoutAttendance = 24;
constexpr int latestRegularStart = 170;

bool isEarlyChildhoodByHours(const MarssStatusLine& line) {
  return hasNoPercent(line) && (line.Grade == GradeEC || line.Grade == GradeHK);
}

bool keepsItsEnd(const MarssStatusLine& line, const MarssStatusLine* next) {
  const int end = line.StatusEndDate;
  if (end != 0 && (end < District_FirstMarssDay() || (next && next->StatusStartDate == end + 1))) return true;
  return line.PercentEnrolled == 999 &&
         (line.StatusStartDate > latestRegularStart || line.StatusEndCode == endOfReporting);
}

bool attends(const MarssStatusLine& line) { return !line.IsHomeBound && line.StateAidCategory != aidWithoutAttendance; }

constexpr bool isOfLastDay(int endCode) {
  return endCode == graduated || endCode == graduatedByPlan || endCode >= endOfYear;
}

class Calculation {
 public:
  Calculation(const AttendanceRec& attendance, int buildingIndex)
      : attendance_(attendance), building_(buildingIndex), school_(AdminInfoOfBuilding(buildingIndex)->SchoolData) {}

  void endLastLines(std::vector<MarssStatusLine>& lines) const {
    for (std::size_t n = lines.size(); n-- > 0;) {
      if (hasUncountedAid(lines[n]) || isEarlyChildhoodByHours(lines[n])) continue;
      if (!keepsItsEnd(lines[n], n + 1 < lines.size() ? &lines[n + 1] : nullptr)) endWithMembership(lines[n]);
      break;
    }
    for (MarssStatusLine& line : lines)
      if (isEarlyChildhoodByHours(line) && line.StatusEndDate == 0 && line.StatusStartDate <= latestRegularStart &&
          line.StatusEndCode != endOfReporting)
        endWithMembership(line);
  }

  std::vector<std::string> countDays(std::vector<MarssStatusLine>& lines) const {
    const int firstDay = District_FirstMarssDay();
    std::vector<std::string> findings;
    bool shouldCoverYear = !lines.empty();
    double membership = 0;
    for (int number = 0; MarssStatusLine & line : lines) {
      ++number;
      if (!countsDays(line) || !isMemberThroughout(line)) {
        shouldCoverYear = false;
        if (countsDays(line))
          findings.push_back(Fmt(
              "Record %d was not calculated.  Attendance record indicates Nonmember for some days in range.", number));
        continue;
      }
      membership += countDaysOf(line);
      if (line.Grade != lines[0].Grade || line.StatusStartDate < firstDay || line.StatusEndDate < firstDay)
        shouldCoverYear = false;
    }
    if (shouldCoverYear &&
        CalcMemberAndAttendedDays(lines[0].Grade, firstDay, school_.YearCapture).member != membership)
      findings.push_back("Attendance and Membership were calculated, but Status dates didn't match attendance record.");
    return findings;
  }

  double countDaysOf(MarssStatusLine& line) const {  // returns days of membership, including halves
    const MembershipDays days = CalcMemberAndAttendedDays(line.Grade, line.StatusStartDate, line.StatusEndDate);
    line.MembershipDays = static_cast<std::int16_t>(days.member);
    line.DaysAttended = static_cast<std::int16_t>(attends(line) ? days.present * 10 : 0);
    return days.member;
  }

 private:
  bool isMemberOn(int day) const {
    return day < 1 || day > SchoolDayCount || isMemberDay(attendance_.AttendanceValue[day - 1]);
  }

  bool isMemberThroughout(const MarssStatusLine& line) const {
    for (int day = line.StatusStartDate; day <= line.StatusEndDate; ++day)
      if (!isMemberOn(day)) return false;
    return true;
  }

  // Ends the line on the last day of membership up to the End of Year day. If it ended earlier and no longer does, the
  // student has not left, and the reason for leaving goes.
  void endWithMembership(MarssStatusLine& line) const {
    const int first = std::max<int>(line.StatusStartDate, 1);
    const bool endedBefore = line.StatusEndDate > 0 && line.StatusEndDate < school_.YearCapture;
    int day = school_.YearCapture;
    while (day >= first && !isMemberOn(day)) --day;
    line.StatusEndDate = static_cast<std::int16_t>(day >= first ? day : 0);
    if (line.StatusEndDate == 0) return;
    if (day == school_.YearCapture) {
      if (line.StatusEndCode == 0 || (endedBefore && !isOfLastDay(line.StatusEndCode)))
        line.StatusEndCode = static_cast<std::uint8_t>(endCodeOfYear(line.Grade));
      return;
    }
    if (const int code = WithdrawalCodeOn(attendance_, day)) line.StatusEndCode = static_cast<std::uint8_t>(code);
  }

  MembershipDays CalcMemberAndAttendedDays(int grade, int firstDay, int lastDay) const {
    if (lastDay < std::max(firstDay, 1)) return {};
    const DayRange days{firstDay - 1, lastDay - 1};
    if (grade >= Grade21) {  // it has no special days
      const AttendanceTotals totals = AccumulateAttendanceTotals(attendance_, days);
      const double present = (totals[TotalOf::PresentAm] + totals[TotalOf::PresentPm]) / 2;
      return {.member = present + totals[TotalOf::DaysAbsent], .present = present};
    }
    const bool comesHalfDays = grade < GradeKG && school_.Lines[grade].KindergartenIndicator == 'A';
    return CountMembership(attendance_, building_, grade, days, comesHalfDays ? HalfAbsence::Whole : HalfAbsence::Half);
  }

  const AttendanceRec& attendance_;
  int building_;
  const SchoolDataRecord& school_;
};
}  // namespace

std::vector<std::string> calculateLines(std::vector<MarssStatusLine>& lines, const AttendanceRec& attendance,
                                        int buildingIndex) {
  if (!AdminInfoOfBuilding(buildingIndex)) return {};
  const Calculation calculation(attendance, buildingIndex);
  calculation.endLastLines(lines);
  return calculation.countDays(lines);
}

std::vector<MarssStatusLine> linesByAttendance(std::vector<MarssStatusLine> lines, const AttendanceRec& attendance,
                                               int buildingIndex) {
  if (!AdminInfoOfBuilding(buildingIndex)) return lines;
  const Calculation calculation(attendance, buildingIndex);
  calculation.endLastLines(lines);
  for (MarssStatusLine& line : lines)
    if (countsDays(line) && (attends(line) || line.MembershipDays == 0)) calculation.countDaysOf(line);
  return lines;
}
}  // namespace marss
