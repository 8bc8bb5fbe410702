#pragma once
// Window: one student's schedule and grades, and whose they are.
#include <optional>

#include "session/draft.h"
#include "sql/tables/Sql_ScheduleGrades.h"
#include "sql/tables/Sql_Students.h"

namespace scheduling {
inline constexpr const char* ScheduleIsFull = "This schedule is full: it has room for 60 courses.";

void ShowScheduleHeading(const StudentSummaryRecord&);

// None: the user knows why. His summary in memory is the latest, too.
std::optional<StuSchedGradesRec> ReadSchedule(int recordNumber, bool lock = false);

using ScheduleDraft = Draft<StuSchedGradesRec>;
ScheduleDraft::Kind ScheduleOf(int recordNumber);
// False: not all that was typed is stored, also because a section that was chosen here is another one by now.
bool SaveSchedule(ScheduleDraft&);
}  // namespace scheduling
