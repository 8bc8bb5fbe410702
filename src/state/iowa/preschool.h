#pragma once
// Window: Iowa: preschool programs of a student.
#include <string>

#include "sql/tables/Sql_Students.h"

bool EditPreschoolDataDialog(GeneralStudentRow&, const StudentSummaryRecord&);  // false: cancelled
std::string FormatPreschoolSummary(const GeneralStudentRow&);                   // "PK: Prog1-...    PK Funds: HS TI"
