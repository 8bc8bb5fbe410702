#pragma once
// Whether a student has met the prerequisites of the courses on the schedule. Load courses and grade values first.
#include "grades/transcripts/transcript_lines.h"
#include "scheduling/prerequisites/definitions.h"
#include "sql/tables/Sql_ScheduleGrades.h"

namespace scheduling {
// When a course on this year's schedule meets an entry.
enum class ScheduleMeets {
  ThisYearsUnlessFailed,  // the entry is of this year, and the student has a section and no grade without credit
  AnyEntry
};

// By number, each once.
std::vector<int> coursesLackingPrerequisites(const PrerequisiteSet&, ScheduleMeets, const StuSchedGradesRec&,
                                             const TranscriptTables&, std::span<const TranscriptLine>);
}  // namespace scheduling
