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
  bool isFree = false;  // nobody has it open
  StuSchedGradesRec stored = {}, now = {};

  bool isChanged() const { return now != stored; }
};

// Whatever fails, the user has been told. Loading and saving end the lock on the schedule that was shown.
std::optional<EditedSchedule> LoadSchedule(int recordNumber, bool toChange);
// To be shown. It is held from the first change, so that whoever only looks keeps nobody from entering a class's
// grades.
std::optional<EditedSchedule> LookAtSchedule(int recordNumber, bool mayChange);
bool IsAsStored(const EditedSchedule&);  // false: others have changed it
// Before each change. False: another user has it open, or has changed it, so that it must be loaded again.
bool HoldSchedule(EditedSchedule&);
bool SaveSchedule(EditedSchedule&);   // false: nothing is stored, and the changes are still there
void LeaveSchedule(EditedSchedule&);  // drops the changes and ends the lock
}  // namespace scheduling
