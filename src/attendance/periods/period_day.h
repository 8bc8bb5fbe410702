#pragma once
// The period marks of one school day, and the day's codes that follow from them. They change together.
#include <map>
#include <set>
#include <vector>

#include "session/school_calendar.h"
#include "sql/locks.h"
#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/attendance_days.h"
#include "students/records/attendance_record.h"

namespace periods {
constexpr int SlotCount = 10;

std::uint8_t attendByteOf(Mark);
Mark markOf(std::uint8_t attend);
bool hasMark(const PeriodAttendanceRow&);  // in a period that is in use

// Lock the students' attendance before the day, as everywhere. Rows of students whom this workstation does not know are
// kept.
class PeriodDay {
 public:
  Rc fetch(SqlErrorList&, int day, bool lock);
  Access read(int day, bool lock);  // Failed: the user has been told

  const std::map<std::uint32_t, PeriodAttendanceRow>& rows() const { return rows_; }  // by StuRefNum
  PeriodAttendanceRow rowOf(std::uint32_t stuRefNum) const;                           // without a row: present
  bool hasRoomFor(std::uint32_t stuRefNum) const;
  // `stored`: the student's code for the day. It follows the marks. But a teacher's marks don't change a day that the
  // office has set: its code differs from what its marks gave when it was read. Call ReadReasonsAndCutoffs first.
  enum class From { Office, Teacher };
  void put(const PeriodAttendanceRow&, From, std::uint8_t stored, const SchoolCalendar&);
  const std::set<std::uint32_t>& leftAlone() const { return leftAlone_; }                 // whose marks say otherwise
  Halves madeOf(std::uint32_t stuRefNum) const { return halvesOf(made_.at(stuRefNum)); }  // what they say
  Rc write(SqlErrorList&) const;  // all or nothing; refused unless the day was read with a lock

 private:
  std::int16_t day_ = 0;
  bool locked_ = false;
  std::map<std::uint32_t, PeriodAttendanceRow> rows_, asRead_;  // asRead_: of those that were changed
  std::set<std::uint32_t> changed_;                             // whose rows are to be written
  std::map<std::uint32_t, std::uint8_t> madeAsRead_, made_;     // MarkedDayRow::DayCode; made_: of the new marks
  std::map<std::uint32_t, std::uint8_t> codes_;                 // to be written
  std::set<std::uint32_t> leftAlone_;
};
}  // namespace periods
