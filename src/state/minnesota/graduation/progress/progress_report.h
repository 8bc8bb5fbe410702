#pragma once
// Window: the High Standards Progress Report: what chosen students have completed, and what they still need.
#include "state/minnesota/graduation/progress/student_progress.h"

void HighStandardsProgressReport();  // the command

namespace graduation {
void RunHighStandardsProgressReport(Students, int level, Repeated);
}
