#pragma once
// Window: one removal of a student from school.
#include "sql/tables/Sql_Removals.h"

bool EditARemovalDialog(RemovalRecord&);  // false: cancelled, and the record is as it was
