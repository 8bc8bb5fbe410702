#pragma once
// Turns the whole year's period marks into day codes again, by the reasons and cutoffs that are stored now.
#include "sql/tables/Sql_SysInfo.h"

// A day whose code differs from what its marks gave was set by the office, and stays. `former`: for marks stored
// without their day's code; null: all days change. True: all of them changed; false: none. The user is told which.
bool RunRetroactiveAttendance(const ReasonsAndCutoffs* former);
// Call it instead if the days stay as they are. Adds the day's code, by `former`, to marks that were stored without it.
void NoteDaysMadeBy(const ReasonsAndCutoffs& former);
bool MayRunRetroactiveAttendance();
