#pragma once
// Checks what is typed into a transcript's line, and saves the transcript.
#include <span>
#include <string>
#include <string_view>

#include "grades/transcripts/transcript_lines.h"
#include "sql/save_lock.h"

namespace transcripts {
int GradeLevelForYear(int year, int gradeNow);

// These return an empty text, or why the line is unchanged. A new year keeps the course, and a new year or course keeps
// the grade: if it doesn't have them, it is refused.
std::string typeYear(const TranscriptTables&, TranscriptLine&, std::string_view typed,
                     int gradeNow);  // "17-18" or "17"
std::string typeTerm(TranscriptLine&, std::string_view typed);
std::string typeCourse(const TranscriptTables&, TranscriptLine&, std::string_view nameOrNumber);
std::string typeGrade(const TranscriptTables&, TranscriptLine&, std::string_view name);

std::string CompleteCourseName(const TranscriptTables&, int year, std::string_view typed);  // empty: no match

StudentTranscript withoutEmptyLines(StudentTranscript);  // and sorted
// Lines store course and grade numbers, and another user may have renamed those since the lines were typed. Gives
// "\n16-17 ALGEBRA A is now 16-17 ALGEBRA X" for each such line that is not in `stored`.
std::string TypedLinesRenamed(const TranscriptTables& before, const TranscriptTables& now,
                              std::span<const TranscriptLine> typed, std::span<const TranscriptLine> stored);
// Merges what was typed into `before` with `latest`, which another user may have changed.
StudentTranscript JoinedWith(const StudentTranscript& latest, const StudentTranscript& before,
                             const StudentTranscript& typed, Overlap&);
// Saves lines and base record: all or nothing. Hold Lock_Transcript. False: the user has been told.
bool SaveTranscript(const StudentTranscript&);
}  // namespace transcripts
