#pragma once
#include "session/session.h"
#include "sql/names.h"

// Makes the table for each selected building where it is missing: before a module opens a table that districts get only
// when they need it. 1: all are there, 2: something has been made, 0: the module has to do without, and the user knows.
// Some tables come together, whichever is asked for: the definitions of activities, the lunch transactions with the
// cash accounts, and all of standards and benchmarks. Before an AllOrNothing.
int SqlEnsureTableExists(TableName&, int year = CurrentSchoolYear);
