#pragma once
// Window: a student's early education records. Changes go to Edit Student Data, which saves them.
#include "platform/columns.h"
#include "sql/tables/Sql_EarlyEducation.h"
#include "sql/tables/Sql_Students.h"

bool EarlyEducationDialog(EarlyEducationBlock&, const StudentSummaryRecord&);  // true: something may have changed
std::vector<ListColumn<EarlyEducationRecord>> EarlyEducationPaneColumns();     // for Edit Student Data
