#include "attendance/daily/held_attendance.h"

#include <utility>

#include "attendance/kept_dates.h"
#include "session/record_holder.h"
#include "session/student_index.h"
#include "sql/tables/attendance_days.h"
#include "sql/trips.h"
#include "students/records/student_records.h"

namespace attendance {
namespace {
bool writeChanges(int recordNumber, const AttendanceRec& stored, const AttendanceRec& record) {
  if (record.AttCodes != stored.AttCodes || record.LastLocation != stored.LastLocation)
    return WriteAttendanceRecord(recordNumber, record);
  std::vector<AttendanceDayRow> days;
  for (std::size_t day = 0; day < record.AttendanceValue.size(); ++day)
    if (record.AttendanceValue[day] != stored.AttendanceValue[day])
      days.push_back({StuRefNumOf(recordNumber), static_cast<std::int16_t>(day + 1), record.AttendanceValue[day]});
  SqlErrorList e;
  return SqlSucceededOrTold(SqlWriteDays_Attendance(e, days), e,
                            "An error occurred writing a student's attendance record.");
}
}  // namespace

bool HeldAttendance::read(int recordNumber) {
  {
    const AnotherFollows reading;
    release();
  }
  AttendanceRec record;
  access_ = ReadAttendanceRecord(recordNumber, MayChange(Right::Attendance), record);
  if (access_ == Access::Failed) return false;
  recordNumber_ = recordNumber;
  stored_ = record;
  readOnly_ = !locked();
  return true;
}

bool HeldAttendance::isAsStored() const {
  SqlErrorList ignored;
  AttendanceRec latest;
  const Rc rc = SqlFetchOneStudentAttendance(ignored, latest, false, StuRefNumOf(recordNumber_));
  return !SqlSucceeded(rc) || latest == stored_;
}

bool HeldAttendance::ensureLocked() {
  if (locked() && RowsStillLocked()) return true;
  if (!read(recordNumber_)) return false;
  if (!locked()) Alert_ReadOnlyRecord(Right::Attendance, names::Attendance, recordNumber_);
  return locked();
}

bool HeldAttendance::write(const AttendanceRec& record) {
  std::vector<int> changed;
  for (int day = 1; day <= SchoolDayCount; ++day)
    if (record.AttendanceValue[day - 1] != stored_.AttendanceValue[day - 1]) changed.push_back(day);
  SqlErrorList e;
  if (!KeepsDates(calendar_, changed) || !SqlSucceededOrTold(RefuseGoneStudent(e, StuRefNumOf(recordNumber_)), e, "") ||
      !writeChanges(recordNumber_, stored_, record))
    return false;
  if (!UnlockAttendanceRecordRange(access_)) {
    release();
    return false;
  }
  access_ = Access::ReadOnly;
  stored_ = record;
  return true;
}

void HeldAttendance::release() {
  if (std::exchange(access_, Access::ReadOnly) == Access::Locked) ReleaseRows();
}
}  // namespace attendance
