#pragma once
// What may be typed into a transcript's line, and saving the transcript.
#include <string>
#include <string_view>

#include "grades/transcripts/transcript_lines.h"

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
// Lines, base record and, with the linker, what the schedule carries in: all or nothing. Hold Lock_Transcript.
// False: the user has been told.
bool SaveTranscript(const TranscriptTables&, int recordNumber, const StudentTranscript&);
}  // namespace transcripts
