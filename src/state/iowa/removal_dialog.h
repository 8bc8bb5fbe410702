#pragma once
// Window: one removal of a student from school.
#include "sql/tables/Sql_Removals.h"

RemovalRecord NewRemoval();               // without a type: a default that nobody changes would be an expulsion
bool EditARemovalDialog(RemovalRecord&);  // false: canceled, and the record is unchanged
