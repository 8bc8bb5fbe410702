#pragma once
// One student's schedule and grades while a window shows them.
#include <optional>

#include "sql/locks.h"
#include "sql/tables/Sql_ScheduleGrades.h"
#include "sql/tables/Sql_Students.h"

namespace scheduling {
struct EditedSchedule {
  int recordNumber = 0;
  StudentSummaryRecord student = {};
  Access access = Access::ReadOnly;
  StuSchedGradesRec stored = {}, now = {};

  bool isChanged() const { return now != stored; }
};

// Whatever fails, the user has been told. Loading and saving end the lock on the schedule that was shown.
std::optional<EditedSchedule> LoadSchedule(int recordNumber, bool toChange);
// Before each change: another user may have held the schedule when it was loaded. False: he still does, or has changed
// it, so that it must be loaded again.
bool HoldSchedule(EditedSchedule&);
bool SaveSchedule(EditedSchedule&);   // false: nothing is stored, and the changes are still there
void LeaveSchedule(EditedSchedule&);  // drops the changes and ends the lock
}  // namespace scheduling
