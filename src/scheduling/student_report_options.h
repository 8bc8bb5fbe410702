#pragma once
// Window: which students get Reference Cards, or a "Report for a Student", and for which term or school days.
#include "attendance/period_lists.h"
#include "session/school_calendar.h"
#include "session/terms.h"
#include "students/runs/student_selection.h"

struct ReferenceCardsOptions {
  enum { ReferenceCards, DailyAttendance, ClassroomAttendance } Mode;
  StudentSelection students = {};
  int FromDay = 1, ToDay = SchoolDayCount;  // day numbers; returned in order, up to the last day with a date
  // For ClassroomAttendance only. Read the reasons first.
  PeriodAttendanceCriterion::ReasonFlags Reasons = PeriodAttendanceCriterion::AllReasons;
  // For ReferenceCards only, which ask for no days.
  TermChoice term = {};
  bool FileCardLabels = false, IncludePhoto = false;
};

bool ReferenceCardsOptionsDialog(ReferenceCardsOptions&, const SchoolCalendar&);  // false: canceled
bool ReferenceCardsOptionsDialog(ReferenceCardsOptions&);                         // in the mode ReferenceCards

// For OK in a dialog that chooses students for forms. Holding the Alt key includes former students.
class WhichStudents;
bool CompleteStudentChoice(WhichStudents&, StudentSelection&);  // false: the user has something to correct
