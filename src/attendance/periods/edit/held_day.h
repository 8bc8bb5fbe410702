#pragma once
// Window: one student's periods of a day, as a window shows and changes them.
#include <string>

#include "attendance/periods/period_day.h"
#include "session/school_calendar.h"
#include "students/records/attendance_record.h"

namespace periods {
bool mayChangePeriods();

struct StudentDay {
  int recordNumber, day;
  bool operator==(const StudentDay&) const = default;
};

// The student is locked until it is saved, released, or another one is read, and with him his marks: whoever writes any
// locks his attendance first. The day, which all its students share, is locked for the moment of a save.
class HeldDay {
 public:
  enum State { Locked, Free, NoRight, StudentBusy, Failed };
  HeldDay() = default;
  HeldDay(const HeldDay&) = delete;
  HeldDay& operator=(const HeldDay&) = delete;
  ~HeldDay();

  State read(StudentDay);
  State look(StudentDay);  // for whom nobody has chosen yet: he is locked when he is edited
  void release();          // what was changed can be saved all the same
  // False: nothing changed, and the user knows. A lock that has ended with the connection is asked for again.
  bool save(const PeriodAttendanceRow&, const SchoolCalendar&);

  std::string whyBusy(const char* what) const;
  State state() const { return state_; }
  const PeriodDay& marks() const { return marks_; }
  PeriodAttendanceRow row() const;
  bool isMember() const { return isMemberDay(daily_.AttendanceValue[which_.day - 1]); }

 private:
  PeriodDay::From whoSetsTheDay(const PeriodAttendanceRow&, const SchoolCalendar&) const;
  bool store(const PeriodAttendanceRow&, PeriodDay::From, const SchoolCalendar&) const;
  State hold();

  StudentDay which_{};
  PeriodAttendanceRow shown_;
  State state_ = Failed;
  AttendanceRec daily_;
  PeriodDay marks_;
};
}  // namespace periods
