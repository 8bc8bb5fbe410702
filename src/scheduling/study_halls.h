#pragma once
// Where students go in their free periods: each grade has a room for every part of the year, day and period.
#include "scheduling/schedule_rows.h"

bool ReadStudyData();  // into CurrentAdminInfo; false: the user has been told

namespace scheduling {
// The free periods within the chosen term, by quarter or trimester as the workstation sorts schedules.
std::vector<SchedulePrintLine> studyLines(const StuSchedGradesRec&, int grade, TermType chosen);
}  // namespace scheduling
