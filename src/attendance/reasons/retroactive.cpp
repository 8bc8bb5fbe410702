#include "attendance/reasons/retroactive.h"

#include "attendance/period_to_daily.h"
#include "attendance/reasons_cutoffs.h"
#include "attendance/whole_year.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/tables/attendance_days.h"
#include "students/attendance_record.h"

namespace {
// None: the user has been told.
std::optional<std::vector<AttendanceDayRow>> changedDays(Progress& progress, const ReasonsAndCutoffs* former) {
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  std::vector<AttendanceRec> records;
  if (!calendar || !ReadReasonsAndCutoffs() || !InMem_InitAttendanceMem(records)) return {};
  SqlErrorList e;
  std::vector<PeriodAttendanceRow> rows;
  if (!SqlSucceeded(SqlFetchAll_PeriodAttendance(e, rows))) {
    WarningBox("Couldn't do the retro attendance at this time.Please try again later.");
    return {};
  }
  std::vector<AttendanceDayRow> changed;
  for (int shown = 0; const PeriodAttendanceRow& row : rows) {
    const int day = row.DayNum, recordNumber = MemList_FindStudent(row.StuRefNum);
    if (std::exchange(shown, day) != day)
      progress.Set(day, Fmt("Processing Day %d... %d%%", day, day * 100 / SchoolDayCount));
    if (!recordNumber) continue;
    AttendanceRec& record = records[recordNumber];
    const std::uint8_t before = record.AttendanceValue[day - 1];
    if (!isMemberDay(before)) continue;
    const auto halvesBy = [&](const ReasonsAndCutoffs& settings) {
      const bool isOurs = ConvertPeriodToDailyAttendance(row, day - 1, record, *calendar, settings);
      return isOurs ? std::optional(halvesOf(record.AttendanceValue[day - 1])) : std::nullopt;
    };
    if (former && halvesBy(*former) != halvesOf(before)) continue;
    if (const auto after = halvesBy(*CurrentAdminInfo); after && *after != halvesOf(before))
      changed.push_back({row.StuRefNum, row.DayNum, ComposeAttDayCode(*after, before)});
  }
  return changed;
}

bool convertYear(const ReasonsAndCutoffs* former) {  // leaves the transaction open when it fails
  Progress progress("Making a backup of the attendance...", SchoolDayCount);
  BackupAttendanceTable();
  progress.Set(0, "Reading the attendance...");
  if (!LockAttendanceAllStudents()) {
    WarningBox("Did not do the retro attendance at this time. Please try again later.");
    return false;
  }
  if (!LockPeriodAttendanceAllDays()) {
    WarningBox("Did not update the retroactive attendance at this time.Please try again later.");
    return false;
  }
  const std::optional<std::vector<AttendanceDayRow>> changed = changedDays(progress, former);
  if (!changed) return false;
  SqlErrorList e;
  if (SqlSucceeded(SqlWriteDays_Attendance(e, *changed)) && SqlSucceeded(SqlCommit(e))) return true;
  DisplaySqlError("An error occurred writing a student's attendance record.", e);
  WarningBox("There was a problem updating the attendance information.");
  return false;
}
}  // namespace

bool MayRunRetroactiveAttendance() { return MayChange(Right::Attendance) && MayChange(Right::PeriodAttendance); }

bool RunRetroactiveAttendance(const ReasonsAndCutoffs* former) {
  if (!MayRunRetroactiveAttendance()) {
    WarningBox("You do not have Read/Write access to perform retro attendance.");
    return false;
  }
  if (!convertYear(former)) {
    SqlErrorList ignored;
    SqlRollback(ignored);
    return false;
  }
  WarningBox("Attendance has been retroactively updated.");
  return true;
}
