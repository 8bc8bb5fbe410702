#pragma once
// Window: credits and averages below the grid of Edit Schedules and Grades. Those of earlier years can be typed.
#include "platform/fields.h"
#include "sql/tables/Sql_ScheduleGrades.h"

namespace scheduling {
std::vector<Field<StuSchedGradesRec>> PreviousCreditFields();
void ShowStudentCredits(const StuSchedGradesRec&, int grade);  // what is computed from those and from the grades
bool IsPreviousCredit(ItemId);
// Takes a value while it is typed. Until it is a number, the stored one counts.
void FollowPreviousCredit(ItemId, const StuSchedGradesRec& stored, StuSchedGradesRec&);
}  // namespace scheduling
