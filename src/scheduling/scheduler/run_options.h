#pragma once
// Window: the options for scheduling students, or for finding their conflicts.
#include <optional>

#include "scheduling/engine/pair_rules.h"
#include "scheduling/report_options.h"

namespace scheduling {
enum class RunPurpose { Scheduling, Conflicts };

struct ScheduleRunOptions : GradeRange, RunRules {
  TimeFrame frame = EntireYear;
  bool byGender = false;
  enum Include { ConflictingCourses = 1, AllCourses } include = ConflictingCourses;
  bool viewTotals = false;  // pressed instead of Print
  int recordNumber = 0;     // of the one student
  bool operator==(const ScheduleRunOptions&) const = default;
};

// Both begin with the workstation's last options, and remember those that are confirmed. None: canceled.
std::optional<ScheduleRunOptions> ScheduleIntoClassesDialog(RunPurpose);   // for a range of grades
std::optional<ScheduleRunOptions> ConflictsForAStudentDialog(RunPurpose);  // for one student

TimeFrame lastTimeFrame();
bool mayScheduleIn(TimeFrame);  // false: those schedules are locked, or the lock can't be read, and the user knows
}  // namespace scheduling
