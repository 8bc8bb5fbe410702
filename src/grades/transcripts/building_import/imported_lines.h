#pragma once
// Brings one year's transcript lines from another building, whose numbers mean nothing here.
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "grades/transcripts/transcript_tables.h"

namespace buildingimport {
struct ImportedLine : TranscriptLine {  // with this building's numbers
  std::optional<TranscriptLine> here;   // the mark that it continues
};
struct MappedLines {
  std::vector<ImportedLine> lines;
  std::vector<TranscriptCourse> newCourses;
  std::vector<TranscriptGrade> newGrades;  // three rows each, one per scale
  std::set<std::string> leftDifferent;     // courses that either building has corrected
  std::set<int> perhapsRenamed;            // courses of a student with another imported mark, which no line continues
  int gradesCreated = 0, noGradeCount = 0;
};
// Takes lines of one year and grade level, sorted by student. A course becomes the identical one here, or a new one
// from 601 on. A grade becomes the one with its name, or a new one. If a student already has the mark here, only its
// grade changes. Writes nothing. None: no room or no data; the user has been told.
std::optional<MappedLines> ImportFrom2ndBuilding_MapRecords(std::span<const TranscriptLine>, int year,
                                                            const TranscriptTables& other, TranscriptTables own);

struct WrittenLines {
  int studentsImported = 0, imported = 0, studentsUpdated = 0, updated = 0, duplicates = 0;
  std::vector<std::uint32_t> failed;  // students whose transcripts are unchanged
};
// Hold Lock_Transcript from the mapping on. None: no line was written, and the user has been told.
std::optional<WrittenLines> ImportFrom2ndBuilding_WriteLines(const MappedLines&);
}  // namespace buildingimport
