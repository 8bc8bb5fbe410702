#include "attendance/daily/held_attendance.h"

#include <utility>

#include "session/rights.h"

namespace attendance {
bool HeldAttendance::read(int recordNumber) {
  release();
  AttendanceRec record;
  access_ = ReadAttendanceRecord(recordNumber, MayChange(Right::Attendance), record);
  if (access_ == Access::Failed) return false;
  recordNumber_ = recordNumber;
  stored_ = record;
  return true;
}

bool HeldAttendance::ensureLocked() {
  if (locked() && RowsStillLocked()) return true;
  if (!read(recordNumber_)) return false;
  if (!locked()) Alert_ReadOnlyRights();
  return locked();
}

bool HeldAttendance::write(const AttendanceRec& record) {
  if (!WriteAttendanceRecord(recordNumber_, record)) return false;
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
