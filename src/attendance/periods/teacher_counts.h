#pragma once
// What teachers report beside their students' marks. False: the user has been told.
#include "sql/tables/Sql_Attendance.h"

bool ReadTeacherLunchCounts(int day, int teacher, TeacherLunchCountRec&);
bool WriteTeacherLunchCounts(int day, int teacher, const TeacherLunchCountRec&);
bool ReadLunchCountNames();  // into CurrentAdminInfo
