#pragma once
// Turns the period marks of the whole year into day codes once more, by the reasons and cutoffs as they are stored now.
#include "sql/tables/Sql_SysInfo.h"

// `former`: those by which the stored days were made. A day with another code was set by the office, and stays; null:
// all change. Ends a transaction that is open. All days change or none; the user is told which, and so is the caller.
bool RunRetroactiveAttendance(const ReasonsAndCutoffs* former);
bool MayRunRetroactiveAttendance();
