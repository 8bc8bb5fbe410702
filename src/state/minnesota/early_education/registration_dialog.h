#pragma once
// Window: one registration of a child in an early education program, with those who registered the child.
#include "sql/tables/Sql_EarlyEducation.h"

bool EditEarlyEducationRecordDialog(EarlyEducationRecord&);  // false: cancelled, and it is as it was
