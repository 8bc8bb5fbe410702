#pragma once
// The open year's courses and schedules as a transcript keeps them. Load the course table before.
#include <vector>

#include "grades/transcripts/transcript_tables.h"
#include "sql/tables/Sql_ScheduleGrades.h"

struct StudentSummaryRecord;

// One for every number of the course table, also for those not in use. Before FirstScedYear the course table has no
// codes of the state: they stay as `stored` has them, or come from last year's course of the same name.
std::vector<TranscriptCourse> TranscriptCoursesOfOpenYear(const TranscriptTables& stored);

// A line for each grade that counts by the end of the year, given or not, of the courses on report cards.
std::vector<TranscriptLine> TranscriptLinesOfSchedule(const StudentSummaryRecord&, const StuSchedGradesRec&);
