#pragma once
// Another building's transcript lines of one year on their way into this one's, where its numbers mean nothing.
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "grades/transcripts/transcript_tables.h"

namespace buildingimport {
struct MappedLines {
  std::vector<TranscriptLine> lines;   // with this building's numbers
  std::vector<TranscriptLine> stored;  // this building's, of the same year and grade level
  std::vector<TranscriptCourse> newCourses;
  std::vector<TranscriptGrade> newGrades;  // each on its three scales
  std::set<std::string> leftDifferent;     // courses that were corrected here, or in the other building
  int gradesCreated = 0, noGradeCount = 0;
};
// Lines are of one year and grade level, by student. A course becomes the identical one here, or a new one from 601 on;
// a grade becomes the one with its name, or a new one. A mark that a student has here already takes over only the
// grade. Writes nothing. None: there is no room, or data could not be read, and the user has been told.
std::optional<MappedLines> ImportFrom2ndBuilding_MapRecords(std::vector<TranscriptLine>, int year,
                                                            const TranscriptTables& other, TranscriptTables own);

struct WrittenLines {
  int studentsImported = 0, imported = 0, studentsUpdated = 0, updated = 0, duplicates = 0;
  std::vector<std::uint32_t> failed;  // students, whose transcripts are as they were
};
// Hold Lock_Transcript since the lines were mapped. None: no line was written, and the user has been told.
std::optional<WrittenLines> ImportFrom2ndBuilding_WriteLines(const MappedLines&);
}  // namespace buildingimport
