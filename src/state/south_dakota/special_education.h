#pragma once
// Window: a South Dakota student's special education: hours of services, category and disabilities.
#include "sql/tables/Sql_Students.h"

// Changes the caller's records, which the caller saves. Unless the student is `held` with all locks, nothing changes.
void SpecialEducationDialog(StudentSummaryRecord&, GeneralStudentRow&, bool held);
