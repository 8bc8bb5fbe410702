#pragma once
#include "session/session.h"
#include "sql/names.h"

// Creates the table for each selected building that lacks it. Call this before an AllOrNothing, when a module opens a
// table that districts get only when they need it. 1: all exist. 2: some were created. 0: the module has to do without;
// the user knows, except for health history. Some tables are created together: the activity definitions, the lunch
// transactions with the cash accounts, and all of standards and benchmarks.
int SqlEnsureTableExists(TableName&, int year = CurrentSchoolYear);
