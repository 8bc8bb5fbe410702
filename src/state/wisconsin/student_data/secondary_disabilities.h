#pragma once
// Window: a student's secondary disabilities, at most five.
#include "sql/tables/Sql_Students.h"

// Changes the caller's copy of the row, which the caller saves.
void EditSecondaryDisabilitiesDialog(GeneralStudentRow&, int primaryDisability);
