#pragma once
// Window: progress reports on paper: a copy of all of a student's reports for each addressee.
#include "grades/progress_reports/progress_files.h"
#include "grades/progress_reports/progress_options.h"

namespace grades {
void ProgressReport_PrintPages(std::span<const StudentProgressReports>,
                               const ProgressReportChoices&);  // page procedure
}
