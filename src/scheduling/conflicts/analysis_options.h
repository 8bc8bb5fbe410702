#pragma once
// Window: the time frame of Conflict Analysis, and with it the further options of the Scheduling Aid.
#include "scheduling/engine/time_frame.h"
#include "scheduling/report_options.h"

namespace scheduling {
struct ConflictAnalysisOptions : GradeRange {
  TimeFrame frame = EntireYear;
  bool autoMode = false;
  int teacherLoadLimit = 0;  // periods a day; 0: none
  bool operator==(const ConflictAnalysisOptions&) const = default;
};

// The workstation remembers the time frame, the program the aid's options until it ends. None: cancelled.
std::optional<TimeFrame> ConflictAnalysisOptionsDialog();
std::optional<ConflictAnalysisOptions> SchedulingAidOptionsDialog();
}  // namespace scheduling
