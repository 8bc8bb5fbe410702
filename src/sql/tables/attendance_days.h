#pragma once
// Single days of daily and period attendance, for runs that change a few days of many students.
#include <cstdint>
#include <map>
#include <span>

#include "sql/errors.h"
#include "sql/tables/Sql_Attendance.h"

struct AttendanceDayRow {
  std::uint32_t StuRefNum = 0;
  std::int16_t DayNumber = 0;
  std::uint8_t AttendanceValue = 0;
};
// Locks one day for the students that `codes` names by StuRefNum, and fills in their codes.
Rc SqlLockDay_Attendance(SqlErrorList&, std::int16_t dayNumber, std::map<std::uint32_t, std::uint8_t>& codes);
// Without a lock. Students for whom nothing was ever entered are left out.
Rc SqlFetchDay_Attendance(SqlErrorList&, std::int16_t dayNumber, std::span<const std::int64_t> students,
                          std::map<std::uint32_t, std::uint8_t>& codes);
Rc SqlWriteDays_Attendance(SqlErrorList&, std::span<const AttendanceDayRow>);  // all or none; lock the students first
// How many students are absent or tardy on each day.
Rc SqlCountMarks_Attendance(SqlErrorList&, std::array<int, SchoolDayCount>&);

struct MarkedDayRow : PeriodAttendanceRow {
  // The day code that the marks gave when they were stored, with bit 0x01 set; 0: not known. Reasons and cutoffs may
  // have changed since. If the day has another code, the office set it.
  std::uint8_t DayCode = 0;
};
Rc SqlFetchAll_PeriodAttendance(SqlErrorList&, std::vector<MarkedDayRow>&);
Rc SqlFetchCodesOfMarkedDays(SqlErrorList&, std::vector<AttendanceDayRow>&);  // as they are now, by student and day
Rc SqlFetchByDayNum_PeriodAttendance(SqlErrorList&, std::vector<MarkedDayRow>&, std::int16_t dayNum, std::int16_t lock);
Rc SqlSaveRows_PeriodAttendance(SqlErrorList&, std::span<const MarkedDayRow>);  // for any days; replaces the old ones
// Replaces the rows of some students; the day's others stay. StuRefNum 0 is the row by which an empty day is locked.
Rc SqlReplaceRows_PeriodAttendance(SqlErrorList&, std::int16_t dayNum, std::span<const std::int64_t> oldStuRefNums,
                                   std::span<const MarkedDayRow> newRows);
