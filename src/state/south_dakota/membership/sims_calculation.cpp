// Window: gives every reported student a status, and calculates its end and its days up to a capture day.
#include <algorithm>

#include "attendance/attendance_tally.h"
#include "platform/alerts.h"
#include "reports/result_list.h"
#include "session/student_index.h"
#include "state/south_dakota/sims_data.h"

namespace sims {
namespace {
bool isExempt(const SimsRow& status) { return status.PercentEnrolled == 998 || status.PercentEnrolled == 999; }

bool isMemberOn(const Student& s, int day) { return isMemberDay(s.attendance->AttendanceValue[day - 1]); }

// `change` returns the student's new status; none: it stays as it is. Stores all of them, or none.
bool changeStatuses(const std::function<std::optional<SimsRow>(const SimsStudent&)>& change) {
  AllOrNothing writing;
  if (!SqlWaitForAllRows(names::Sims, "Waiting to lock the South Dakota data for all students.",
                         "Unable to lock Sims records."))
    return false;
  const auto run = loadStudents(Rows::Attendance);
  const auto stored = run ? loadStatuses() : std::nullopt;
  if (!stored) return false;
  Statuses changed;
  for (const SimsStudent& s : reportedStudents(*run, *stored))
    if (const auto status = change(s); status && status != s.status) changed[s.summary->StuRefNum] = *status;
  SqlErrorList e;
  return SqlSucceededOrTold(SqlWriteStudents_Sims(e, changed), e, "Error writing to SDSIMS table.") && writing.keep();
}

// Updates the grade and the start.
void followStudent(SimsRow& status, const Student& s) {
  status.Quasigrade = static_cast<std::uint8_t>(GradeLevelIndex(*s.summary));
  const std::vector<DayRange> stays = FindEnrollmentSpans(*s.attendance, {});
  if (!stays.empty() && !isExempt(status)) status.StatusStartDate = static_cast<std::int16_t>(stays.front().first + 1);
}

SimsRow setUp(const SimsStudent& s) {
  SimsRow status = s.status.value_or(SimsRow{.PercentEnrolled = 100, .StatusStartDate = 1});
  followStudent(status, s);
  return status;
}

// Half-day kindergartners who miss their half miss the day.
MembershipDays StudentMembershipAndAttendance_SD(const Student& s, int firstDay, int lastDay) {
  constexpr int fullDayColumns = 6;
  if (lastDay < firstDay) return {};
  const int column = GradeLevelIndex(*s.summary);
  const bool halfDays = column < fullDayColumns && kindergartenSchedule(s.school()) == halfDayEveryDay;
  return CountMembership(*s.attendance, s.buildingIndex, column, {firstDay - 1, lastDay - 1},
                         halfDays ? HalfAbsence::Whole : HalfAbsence::Half);
}

// Returns the last day as a member; 0: none.
int setEnd(SimsRow& status, const Student& s, int firstDay, Capture capture) {
  constexpr int senior = 12, graduated = 16;
  const int captureDay = CaptureDayOfPeriod_SD(s.school(), capture);
  int last = captureDay;
  while (last >= firstDay && !isMemberOn(s, last)) --last;
  if (last < firstDay) last = 0;
  const bool left = last && last < captureDay;
  const bool graduates = last == captureDay && capture == Capture::Spring && s.summary->Grade == senior;
  status.StatusEndDate = static_cast<std::int16_t>(left || graduates ? last : 0);
  status.StatusEndCode = static_cast<std::uint8_t>(graduates ? graduated
                                                   : left    ? WithdrawalCodeOn(*s.attendance, last)
                                                             : 0);
  return last;
}

bool captureDaysAreSet(Capture capture) {
  for (int index = 1; index < BuildingCount; ++index) {
    const AdminInfoRecord* building = AdminInfoOfBuilding(index);
    if (!building || CaptureDayOfPeriod_SD(building->SchoolData, capture)) continue;
    askForCaptureDay(capture);
    return false;
  }
  return true;
}
}  // namespace

std::optional<SimsRow> calculate(const SimsStudent& s, Capture capture) {
  if (!s.hasBuilding() || !s.status) return {};
  SimsRow status = *s.status;
  followStudent(status, s);
  const int first = std::max<int>(status.StatusStartDate, 1), last = setEnd(status, s, first, capture);
  if (isExempt(status)) return status;
  const MembershipDays days = StudentMembershipAndAttendance_SD(s, first, last);
  status.MembershipDays = static_cast<std::int16_t>(days.member * 10);
  status.DaysAttended = static_cast<std::int16_t>(days.present * 10);
  return status;
}
}  // namespace sims

void SetupSIMSStudentData_SD() {
  using namespace sims;
  int processed = 0;
  const auto countAndSetUp = [&](const SimsStudent& s) {
    ++processed;
    return setUp(s);
  };
  if (mayChangeStateData() && RefreshMemoryList() && changeStatuses(countAndSetUp))
    WarningBox(Fmt("Done.  Records for %d students were processed.", processed));
}

void SIMSCalcAttendance_SD(Capture capture) {
  using namespace sims;
  if (!mayChangeStateData() || !beginReport() || !LoadSpecialAttAllGrades() || !captureDaysAreSet(capture)) return;
  std::vector<std::string> faults;
  const auto calculateOrTell = [&](const SimsStudent& s) {
    const int captureDay = CaptureDayOfPeriod_SD(s.school(), capture);
    if (s.hasBuilding() && !s.status && StudentMembershipAndAttendance_SD(s, 1, captureDay).member > 0)
      faults.push_back(Fmt("Student %d was not completed.  Status start/end dates and attendance don't match.",
                           s.summary->StudentID));
    return calculate(s, capture);
  };
  if (!changeStatuses(calculateOrTell)) return;
  Sound_Beep();
  RunResultList({.title = "SD SIMS Calculate Attendance and Membership",
                 .text = faults.empty() ? "Done." : "These students keep their old figures:",
                 .printedTitle = "  SD SIMS Calculate Attendance and Membership.",
                 .rows = faults,
                 .none = "All students were completed successfully.",
                 .pageRows = 54});
}
