#pragma once
// Window: the High Standards Progress Report as a web page and as a text file.
#include "state/minnesota/graduation/progress/student_progress.h"

namespace graduation {
void HSProgress_WriteHtmlFile(const ProgressRun&, Repeated);
void HSProgress_WriteTextFile(const ProgressRun&);  // only the results, without repeated ones
}  // namespace graduation
