#pragma once
// The attendance of the one student whom a window shows. Its rows stay locked, if the user may change attendance and
// nobody else has them, until it is written or released, or another student is read.
#include "session/school_calendar.h"
#include "students/records/attendance_record.h"

namespace attendance {
class HeldAttendance {
 public:
  explicit HeldAttendance(const SchoolCalendar& shown) : calendar_(shown) {}
  ~HeldAttendance() { release(); }

  bool read(int recordNumber);  // false: the user has been told
  // Before a write: a lock that was refused, or has ended with the connection, is asked for again, and then `stored`
  // may be another. False: the user has been told why nothing can be written.
  bool ensureLocked();
  bool write(const AttendanceRec&);  // for good, which ends the lock; false: nothing changed, and the user knows
  void release();

  int recordNumber() const { return recordNumber_; }
  const AttendanceRec& stored() const { return stored_; }
  bool isAsStored() const;  // false: others have changed it since
  bool locked() const { return access_ == Access::Locked; }
  bool readOnly() const { return readOnly_; }  // it could not be locked when it was read

 private:
  const SchoolCalendar calendar_;
  const NoLockWait othersDontHoldUpTyping_;
  int recordNumber_ = 0;
  AttendanceRec stored_;
  Access access_ = Access::ReadOnly;
  bool readOnly_ = true;
};
}  // namespace attendance
