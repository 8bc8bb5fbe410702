#pragma once
// Window: the options with which students are scheduled, or their conflicts are looked for.
#include <optional>

#include "scheduling/engine/pair_rules.h"
#include "scheduling/report_options.h"

namespace scheduling {
enum class RunPurpose { Scheduling, Conflicts };

struct ScheduleRunOptions : GradeRange, RunRules {
  TimeFrame frame = EntireYear;
  bool byGender = false;
  enum Include { ConflictingCourses = 1, AllCourses } include = ConflictingCourses;
  bool viewTotals = false;  // pressed in place of Print
  int recordNumber = 0;     // of the one student
  bool operator==(const ScheduleRunOptions&) const = default;
};

// Both begin with the workstation's last options, and remember those that are confirmed. None: cancelled.
std::optional<ScheduleRunOptions> ScheduleIntoClassesDialog(RunPurpose);   // for a range of grades
std::optional<ScheduleRunOptions> ConflictsForAStudentDialog(RunPurpose);  // for one student

TimeFrame lastTimeFrame();
bool mayScheduleIn(TimeFrame);  // false: those schedules are locked, or nobody can tell, and the user knows
}  // namespace scheduling
