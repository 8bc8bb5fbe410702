#include "attendance/reasons/retroactive.h"

#include "attendance/period_to_daily.h"
#include "attendance/reasons_cutoffs.h"
#include "attendance/whole_year.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/tables/attendance_days.h"
#include "students/records/attendance_record.h"

namespace {
struct ChangedDays {
  std::vector<AttendanceDayRow> codes;
  std::vector<MarkedDayRow> marks;  // whose DayCode changes, even if the day does not
};

// None: the user has been told.
std::optional<ChangedDays> changedDays(Progress& progress, const ReasonsAndCutoffs* former) {
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  std::vector<AttendanceRec> records;
  if (!calendar || !ReadReasonsAndCutoffs() || !InMem_InitAttendanceMem(records)) return {};
  SqlErrorList e;
  std::vector<MarkedDayRow> rows;
  if (!SqlSucceeded(SqlFetchAll_PeriodAttendance(e, rows))) {
    WarningBox("Couldn't do the retro attendance at this time.Please try again later.");
    return {};
  }
  ChangedDays changed;
  for (int shown = 0; const MarkedDayRow& row : rows) {
    const int day = row.DayNum, recordNumber = MemList_FindStudent(row.StuRefNum);
    if (day != shown) progress.Set(day, Fmt("Processing Day %d... %d%%", day, day * 100 / SchoolDayCount));
    shown = day;
    if (!recordNumber) continue;
    AttendanceRec& record = records[recordNumber];
    const std::uint8_t before = record.AttendanceValue[day - 1];
    if (!isMemberDay(before)) continue;
    const auto halvesBy = [&](const ReasonsAndCutoffs& settings) {
      const bool isOurs = ConvertPeriodToDailyAttendance(row, day - 1, record, *calendar, settings);
      return isOurs ? std::optional(halvesOf(record.AttendanceValue[day - 1])) : std::nullopt;
    };
    if (former && (row.DayCode ? halvesOf(row.DayCode) : halvesBy(*former)) != halvesOf(before)) continue;
    const std::optional<Halves> after = halvesBy(*CurrentAdminInfo);
    if (!after) continue;
    if (*after != halvesOf(before))
      changed.codes.push_back({row.StuRefNum, row.DayNum, ComposeAttDayCode(*after, before)});
    if (const std::uint8_t made = ComposeAttDayCode(*after, 1); row.DayCode != made) {
      changed.marks.push_back(row);
      changed.marks.back().DayCode = made;
    }
  }
  return changed;
}

bool convertYear(const ReasonsAndCutoffs* former) {
  Progress progress("Making a backup of the attendance...", SchoolDayCount);
  BackupAttendanceTable();
  progress.Set(0, "Reading the attendance...");
  AllOrNothing converting;
  if (!LockAttendanceAllStudents()) {
    WarningBox("Did not do the retro attendance at this time. Please try again later.");
    return false;
  }
  const std::optional<ChangedDays> changed = changedDays(progress, former);
  if (!changed) return false;
  SqlErrorList e;
  if (SqlSucceeded(SqlWriteDays_Attendance(e, changed->codes)) &&
      SqlSucceeded(SqlSaveRows_PeriodAttendance(e, changed->marks)) && SqlSucceeded(converting.commit(e)))
    return true;
  DisplaySqlError("An error occurred writing a student's attendance record.", e);
  WarningBox("There was a problem updating the attendance information.");
  return false;
}
}  // namespace

void NoteDaysMadeBy(const ReasonsAndCutoffs& former) {
  SqlErrorList e;
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  AllOrNothing noting;
  if (!calendar || !LockPeriodAttendanceAllDays()) return;
  std::vector<MarkedDayRow> rows;
  Rc rc = SqlFetchAll_PeriodAttendance(e, rows);
  std::erase_if(rows, [&](MarkedDayRow& row) {
    AttendanceRec day;
    if (row.DayCode || !ConvertPeriodToDailyAttendance(row, row.DayNum - 1, day, *calendar, former)) return true;
    row.DayCode = ComposeAttDayCode(halvesOf(day.AttendanceValue[row.DayNum - 1]), 1);
    return false;
  });
  if (SqlSucceeded(rc)) rc = SqlSaveRows_PeriodAttendance(e, rows);
  if (SqlSucceeded(rc)) rc = noting.commit(e);
  SqlSucceededOrTold(rc, e, "There was a problem updating the period attendance information.");
}

bool MayRunRetroactiveAttendance() { return MayChange(Right::Attendance) && MayChange(Right::PeriodAttendance); }

bool RunRetroactiveAttendance(const ReasonsAndCutoffs* former) {
  if (!MayRunRetroactiveAttendance()) {
    WarningBox("You do not have Read/Write access to perform retro attendance.");
    return false;
  }
  if (!convertYear(former)) return false;
  WarningBox("Attendance has been retroactively updated.");
  return true;
}
