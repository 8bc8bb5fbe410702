#include "attendance/reports/report_parts.h"

#include "platform/alerts.h"
#include "session/student_index.h"

namespace attendance {

std::optional<SchoolCalendar> loadCalendar() {
  return LoadSpecialAttAllGrades() ? SchoolCalendar::load() : std::nullopt;
}

std::string dayText(const SchoolCalendar& calendar, int dayNumber) {
  return calendar.date(dayNumber) ? calendar.text(dayNumber, 3) : "";
}

std::string dateText(const SchoolCalendar& calendar, int dayNumber) {
  return calendar.date(dayNumber) ? calendar.text(dayNumber, 0).substr(1) : "";
}

std::string daysText(const SchoolCalendar& calendar, DayRange days) {
  const int first = days.first + 1, last = days.last + 1;
  return Fmt("Day # %d  %s  through day # %d  %s", first, dayText(calendar, first).c_str(), last,
             dayText(calendar, last).c_str());
}

std::string codesText(const std::optional<CodeRanges>& codes) {
  if (!codes) return "";
  return Fmt("County codes %d through %d    Resident codes %d through %d    Transport codes %d through %d",
             codes->county.low, codes->county.high, codes->resident.low, codes->resident.high, codes->transported.low,
             codes->transported.high);
}

std::string gradeLabel(int gradeRow) { return Fmt("%2s", GradeLevels[gradeRow].text); }
std::string gradeLabel(const StudentSummaryRecord& student) { return gradeLabel(GradeLevelIndex(student)); }

std::string ListedDay::markText(Place place) const {
  static constexpr const char* labels[] = {"Tdy Am", "Tdy Pm", "Abs Am", "Abs Pm"};
  if (marks[place] == None) return "";
  return std::string(labels[place]) + (marks[place] == Excused ? " Ex" : " Un");
}

std::optional<std::vector<ListedDay>> listedDays(const RunStudent& student, DayRange days) {
  std::vector<ListedDay> listed;
  AttendanceRec record = *student.attendance;
  for (int day = days.first; day <= days.last; ++day) {
    if (record.AttendanceValue[day] == 0 || !isMemberDay(record.AttendanceValue[day])) continue;
    if (!ApplySpecialDaysToAttendance(student.slot, {day, day}, record)) {
      WarningBox("An error occurred determining a student's building.  Please call QEL technical support.");
      return {};
    }
    const AttendanceTotals totals = AccumulateAttendanceTotals(record, {day, day});
    listed.push_back(
        {day + 1, halfMarks(totals), totals[TotalOf::DaysAbsent], static_cast<int>(totals[TotalOf::Tardies])});
  }
  return listed;
}

}  // namespace attendance
