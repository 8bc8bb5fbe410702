#pragma once
// Turns the class periods that a student missed into the code of the day, by the cutoffs of the grade or by the rule of
// a district that has its own.
#include "session/admin_info.h"
#include "session/school_calendar.h"
#include "sql/tables/Sql_Attendance.h"

// False: the district has its own rule for the grade, whatever the settings' cutoffs are.
bool DaysFollowCutoffs(int grade);

// Overwrites the code of the day (from 0), even that of a nonmember. False: the student is not one of the open
// building, and the record stays as it is. ReadReasonsAndCutoffs first.
bool ConvertPeriodToDailyAttendance(const PeriodAttendanceRow&, int dayIndex, AttendanceRec&, const SchoolCalendar&,
                                    const ReasonsAndCutoffs& = *CurrentAdminInfo);
