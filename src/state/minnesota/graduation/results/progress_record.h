#pragma once
// Window: a student's Progress Record of the basic standards or of the MCA, as the edit window shows the results.
#include "state/minnesota/graduation/reported_students.h"
#include "state/minnesota/graduation/results/student_results.h"

namespace graduation {
void PrintGradStandardsProgressRecord(Student, const StudentTests&);
void PrintMcaProgressRecord(Student, const StudentTests&);
}  // namespace graduation
