#pragma once
// Turns the class periods that a student missed into the day's code, by the grade's cutoffs or by the district's own
// rule.
#include "session/admin_info.h"
#include "session/school_calendar.h"
#include "sql/tables/Sql_Attendance.h"

// False: the district has its own rule for the grade, and ignores the settings' cutoffs.
bool DaysFollowCutoffs(int grade);

// Overwrites the day's code, even a nonmember's. The day counts from 0. False: the student is not in the open building,
// and the record stays as it is. Call ReadReasonsAndCutoffs first.
bool ConvertPeriodToDailyAttendance(const PeriodAttendanceRow&, int dayIndex, AttendanceRec&, const SchoolCalendar&,
                                    const ReasonsAndCutoffs& = *CurrentAdminInfo);
