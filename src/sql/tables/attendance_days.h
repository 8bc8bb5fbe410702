#pragma once
// Single days of daily and period attendance, for runs that change a few days of many students.
#include <cstdint>
#include <map>
#include <span>

#include "sql/errors.h"

struct AttendanceDayRow {
  std::uint32_t StuRefNum = 0;
  std::int16_t DayNumber = 0;
  std::uint8_t AttendanceValue = 0;
};
// Locks one day of the students that `codes` names by StuRefNum, and fills in their codes.
Rc SqlLockDay_Attendance(SqlErrorList&, std::int16_t dayNumber, std::map<std::uint32_t, std::uint8_t>& codes);
Rc SqlWriteDays_Attendance(SqlErrorList&, std::span<const AttendanceDayRow>);  // all or none; lock the students first

struct PeriodAttendanceRow;
// The rows of some students, the day's other rows staying. StuRefNum 0 is the row by which an empty day is locked.
Rc SqlReplaceRows_PeriodAttendance(SqlErrorList&, std::int16_t dayNum, std::span<const std::int64_t> oldStuRefNums,
                                   std::span<const PeriodAttendanceRow> newRows);
