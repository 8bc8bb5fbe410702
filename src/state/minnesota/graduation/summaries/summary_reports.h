#pragma once
// Window: three reports that count the high standards of one level for a range of grades.
#include "state/minnesota/graduation/reported_students.h"

// The commands.
void HighStandardsSummaryReport();
void HighStandardsTotalsByStudent();
void HighStandardsResultsDistribution();

namespace graduation {
void RunHighStandardsSummaryReport(GradeRange, int level);        // how many students have completed each standard
void RunHighStandardsTotalsByStudent(GradeRange, int level);      // how many standards each student has completed
void RunHighStandardsResultsDistribution(GradeRange, int level);  // how often each result was earned
}  // namespace graduation
