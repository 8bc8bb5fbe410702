#pragma once
// Window: one registration of a child in an early education program, with those who registered the child.
#include "sql/tables/Sql_EarlyEducation.h"

bool EditEarlyEducationRecordDialog(EarlyEducationRecord&);  // false: canceled, and the record is unchanged
