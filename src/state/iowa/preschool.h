#pragma once
// Window: an Iowa student's preschool programs.
#include <string>

#include "sql/tables/Sql_Students.h"

bool EditPreschoolDataDialog(GeneralStudentRow&, const StudentSummaryRecord&);  // false: canceled
std::string FormatPreschoolSummary(const GeneralStudentRow&);                   // "PK: Prog1-...    PK Funds: HS TI"
