#include "attendance/periods/teacher_counts.h"

#include "session/admin_info.h"

std::optional<TeacherLunchCountsOfDay> ReadTeacherLunchCounts(int day) {
  const auto number = static_cast<std::int16_t>(day);
  SqlErrorList e;
  TeacherLunchCountsOfDay teachers;
  if (SqlSucceeded(SqlFetchByDayNumber_TeacherAttendanceCounts(e, number, teachers)) &&
      SqlSucceeded(SqlFetchByDayNumber_TeacherLunchCounts(e, number, teachers)))
    return teachers;
  DisplaySqlError("Error reading lunch count/attendance by teacher record.", e);
  return {};
}

bool WriteTeacherLunchCounts(int day, int teacher, const TeacherLunchCountRec& record) {
  const auto number = static_cast<std::int16_t>(day);
  SqlErrorList e;
  if (SqlSucceeded(SqlInsert_TeacherAttendanceCounts(e, number, teacher, record)) &&
      SqlSucceeded(SqlInsert_TeacherLunchCounts(e, number, teacher, record)))
    return true;
  DisplaySqlError("Error writing Teacher Lunch Attendance data.", e);
  return false;
}

bool ReadLunchCountNames() {
  SqlErrorList e;
  if (SqlSucceededOrNoData(SqlLoadAll_SysInfo_LunchCounts(e, *CurrentAdminInfo))) return true;
  DisplaySqlError("Error reading SYSINFO Lunch Count data.", e);
  return false;
}
