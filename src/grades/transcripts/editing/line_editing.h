#pragma once
// What may be typed into a transcript's line, and saving the transcript.
#include <span>
#include <string>
#include <string_view>

#include "grades/transcripts/transcript_lines.h"
#include "sql/save_lock.h"

namespace transcripts {
int GradeLevelForYear(int year, int gradeNow);

// The answer is empty when it was taken, else why not, and the line is as it was.
// Another year keeps the course, and both keep the grade: a year or a course that doesn't know them is refused.
std::string typeYear(const TranscriptTables&, TranscriptLine&, std::string_view typed,
                     int gradeNow);  // "17-18" or "17"
std::string typeTerm(TranscriptLine&, std::string_view typed);
std::string typeCourse(const TranscriptTables&, TranscriptLine&, std::string_view nameOrNumber);
std::string typeGrade(const TranscriptTables&, TranscriptLine&, std::string_view name);

std::string CompleteCourseName(const TranscriptTables&, int year, std::string_view typed);  // empty: none begins so

StudentTranscript withoutEmptyLines(StudentTranscript);  // and sorted
// Lines hold numbers of courses and grades, and another desk may have given those other names since they were typed:
// "\n16-17 ALGEBRA A is now 16-17 ALGEBRA X" for each such line that is not `stored`.
std::string TypedLinesRenamed(const TranscriptTables& before, const TranscriptTables& now,
                              std::span<const TranscriptLine> typed, std::span<const TranscriptLine> stored);
// What was typed into `before`, in the transcript as another desk has left it meanwhile.
StudentTranscript JoinedWith(const StudentTranscript& latest, const StudentTranscript& before,
                             const StudentTranscript& typed, Overlap&);
// Lines and base record: all or nothing. Hold Lock_Transcript. False: the user has been told.
bool SaveTranscript(const StudentTranscript&);
}  // namespace transcripts
