#pragma once
// Window: a student's high standards on paper: the transcript, and the pages of the Progress Report.
#include "state/minnesota/graduation/progress/student_progress.h"

namespace graduation {
void PrintHighStandardsTranscript(Student, int year, HighSpan sorted, std::string_view narrative);

inline constexpr const char* ProgressReportTitle = "Minnesota Graduation Standards Progress Report";
void DrawProgressReport(const ProgressRun&, Repeated);  // a page procedure
}  // namespace graduation
