#pragma once
// Window: asks before a schedule change moves grades to another term or course, or deletes them.
#include <string>

#include "sql/tables/Sql_ScheduleGrades.h"

namespace scheduling {
bool MayDropGrades(const std::string& atStake, const std::string& question);  // needs the right to change grades
bool MayDropGradesOf(int course);
// `slot` becomes `changed`, with its grades or without them. False: the user wants neither, and it stays as it was.
bool ChangeSlot(ScheduleSlot& slot, ScheduleSlot changed);
}  // namespace scheduling
