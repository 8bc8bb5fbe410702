#pragma once
// Window: a South Dakota student's special education: hours of services, category and disabilities.
#include <string>

#include "sql/tables/Sql_Students.h"

// Changes the caller's records, which the caller saves. Nothing can change unless `whyReadOnly` is empty.
void SpecialEducationDialog(StudentSummaryRecord&, GeneralStudentRow&, const std::string& whyReadOnly);
