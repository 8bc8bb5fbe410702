#pragma once
// Window: credits and averages below the grid of Edit Schedules and Grades. Those of earlier years can be typed.
#include "platform/basics.h"
#include "sql/tables/Sql_ScheduleGrades.h"

namespace scheduling {
void ShowPreviousCredits(const StuSchedGradesRec&);
void ShowStudentCredits(const StuSchedGradesRec&, int grade);  // what follows from those and from the grades
bool IsPreviousCredit(ItemId);
void TakePreviousCredit(ItemId, StuSchedGradesRec&);  // what is no number counts as 0
}  // namespace scheduling
