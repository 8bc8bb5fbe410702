#pragma once
// Window: one student's schedule and grades, and whose they are.
#include <optional>

#include "session/draft.h"
#include "sql/tables/Sql_ScheduleGrades.h"
#include "sql/tables/Sql_Students.h"

namespace scheduling {
inline constexpr const char* ScheduleIsFull = "This schedule is full: it has room for 60 courses.";

void ShowScheduleHeading(const StudentSummaryRecord&);

// None: the user knows why. Also refreshes the student's summary in memory.
std::optional<StuSchedGradesRec> ReadSchedule(int recordNumber, bool lock = false);

using ScheduleDraft = Draft<StuSchedGradesRec>;
ScheduleDraft::Kind ScheduleOf(int recordNumber);
// False: not everything typed is stored, for example because a chosen section has been changed by others.
bool SaveSchedule(ScheduleDraft&);
}  // namespace scheduling
