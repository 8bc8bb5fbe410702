#pragma once
// What may be typed into a transcript's line, and saving the transcript.
#include <string>
#include <string_view>

#include "grades/transcripts/transcript_lines.h"

namespace transcripts {
int GradeLevelForYear(int year, int gradeNow);

// False: it is refused, and the line is as it was.
// Another year keeps the course, and another course the grade, where there is one of the same name.
bool typeYear(const TranscriptTables&, TranscriptLine&, std::string_view typed, int gradeNow);  // "17-18" or "17"
bool typeTerm(TranscriptLine&, std::string_view typed);
bool typeCourse(const TranscriptTables&, TranscriptLine&, std::string_view nameOrNumber);
bool typeGrade(const TranscriptTables&, TranscriptLine&, std::string_view name);

std::string CompleteCourseName(const TranscriptTables&, int year, std::string_view typed);  // empty: none begins so
std::string gradeNamesOf(const TranscriptTables&, int year);                                // "I, F, D, C"

StudentTranscript withoutEmptyLines(StudentTranscript);  // and sorted
// Lines, base record and, with the linker, what the schedule carries in: all or nothing. Hold Lock_Transcript.
// False: the user has been told.
bool SaveTranscript(const TranscriptTables&, int recordNumber, const StudentTranscript&);
}  // namespace transcripts
