#pragma once
// Window: one removal of a student from school.
#include "sql/tables/Sql_Removals.h"

RemovalRecord NewRemoval();  // without a type: none is proposed, since a forgotten one would be an expulsion
bool EditARemovalDialog(RemovalRecord&);  // false: cancelled, and the record is as it was
