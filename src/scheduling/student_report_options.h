#pragma once
// Window: which students, and which school days, a "Report for a Student" covers.
#include "attendance/period_lists.h"
#include "session/school_calendar.h"
#include "students/student_selection.h"

struct ReferenceCardsOptions {
  enum { DailyAttendance, ClassroomAttendance } Mode;
  StudentSelection students = {};
  int FromDay = 1, ToDay = SchoolDayCount;  // day numbers; they come back in order
  // ClassroomAttendance only, whose caller has read the reasons.
  PeriodAttendanceCriterion::ReasonFlags Reasons = PeriodAttendanceCriterion::AllReasons;
};

bool ReferenceCardsOptionsDialog(ReferenceCardsOptions&, const SchoolCalendar&);  // false: cancelled
