#pragma once
// What teachers report besides their students' marks. False, or none: the user has been told.
#include "sql/tables/Sql_Attendance.h"

std::optional<TeacherLunchCountsOfDay> ReadTeacherLunchCounts(int day);
bool WriteTeacherLunchCounts(int day, int teacher, const TeacherLunchCountRec&);
bool ReadLunchCountNames();  // into CurrentAdminInfo
