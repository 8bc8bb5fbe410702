#pragma once
// Window: the time frame of Conflict Analysis, and for the Scheduling Aid its other options, too.
#include "scheduling/engine/time_frame.h"
#include "scheduling/report_options.h"

namespace scheduling {
struct ConflictAnalysisOptions : GradeRange {
  TimeFrame frame = EntireYear;
  bool autoMode = false;
  int teacherLoadLimit = 0;  // periods a day; 0: none
  bool operator==(const ConflictAnalysisOptions&) const = default;
};

// The workstation remembers the time frame. The auto mode and load limit last until the program ends. None: canceled.
std::optional<TimeFrame> ConflictAnalysisOptionsDialog();
std::optional<ConflictAnalysisOptions> SchedulingAidOptionsDialog();
}  // namespace scheduling
