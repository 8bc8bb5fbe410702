#pragma once
// The open year's courses and schedules as a transcript stores them. Load the course table first.
#include <vector>

#include "grades/transcripts/transcript_tables.h"
#include "sql/tables/Sql_ScheduleGrades.h"

struct StudentSummaryRecord;

// One course for every number in the course table, even unused ones. Before FirstScedYear the course table has no state
// codes: they stay as in `stored`, or come from last year's course of the same name.
std::vector<TranscriptCourse> TranscriptCoursesOfOpenYear(const TranscriptTables& stored);

// One grade for every number and scale. Those without a name in Edit Grade Values stay as in `stored`, where an import
// from another building or a user may have named them.
std::vector<TranscriptGrade> TranscriptGradesOfOpenYear(const TranscriptTables& stored);

// A line for each grade that counts by the end of the year, given or not, in the courses on report cards.
std::vector<TranscriptLine> TranscriptLinesOfSchedule(const StudentSummaryRecord&, const StuSchedGradesRec&);
