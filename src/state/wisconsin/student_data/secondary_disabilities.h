#pragma once
// Window: a student's secondary disabilities, at most five.
#include "sql/tables/Sql_Students.h"

// Changes the row as it stands in an edit window, which saves it.
void EditSecondaryDisabilitiesDialog(GeneralStudentRow&, int primaryDisability);
