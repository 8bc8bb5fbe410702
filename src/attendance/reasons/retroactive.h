#pragma once
// Turns the period marks of the whole year into day codes once more, by the reasons and cutoffs as they are stored now.
#include "sql/tables/Sql_SysInfo.h"

// A day with another code than its marks gave was set by the office, and stays. `former`: by which marks made their day
// that don't know it; null: all days change. All of them change or none; the user is told which, and so is the caller.
bool RunRetroactiveAttendance(const ReasonsAndCutoffs* former);
// Instead of it, when the days stay as they are: the marks that don't know yet what they made of their day are told.
void NoteDaysMadeBy(const ReasonsAndCutoffs& former);
bool MayRunRetroactiveAttendance();
