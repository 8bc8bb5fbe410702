#pragma once
// Window: credits and averages below the grid of Edit Schedules and Grades. Those of earlier years can be typed.
#include "platform/fields.h"
#include "sql/tables/Sql_ScheduleGrades.h"

namespace scheduling {
std::vector<Field<StuSchedGradesRec>> PreviousCreditFields();
void ShowStudentCredits(const StuSchedGradesRec&, int grade);  // what follows from those and from the grades
bool IsPreviousCredit(ItemId);
// While one is typed, the figures follow it. What is no number yet counts as before.
void FollowPreviousCredit(ItemId, const StuSchedGradesRec& stored, StuSchedGradesRec&);
}  // namespace scheduling
