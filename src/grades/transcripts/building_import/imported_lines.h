#pragma once
// Another building's transcript lines of one year on their way into this one's, where its numbers mean nothing.
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "grades/transcripts/transcript_tables.h"

namespace buildingimport {
struct MappedLines {
  std::vector<TranscriptLine> lines;  // with this building's numbers
  std::vector<TranscriptCourse> newCourses;
  std::vector<TranscriptGrade> newGrades;   // each on its three scales
  std::set<std::pair<int, int>> namesakes;  // a course of the lines, and another one of its name from 601 on
  int gradesCreated = 0, noGradeCount = 0;
};
// A course becomes the identical one here, or a new one from 601 on; a grade the one of its name, or a new one. Nothing
// is written. None: there is no room, or the other building's data are incomplete, and the user has been told.
std::optional<MappedLines> ImportFrom2ndBuilding_MapRecords(std::vector<TranscriptLine>, int year,
                                                            const TranscriptTables& other, TranscriptTables own);

struct WrittenLines {
  int studentsImported = 0, imported = 0, studentsUpdated = 0, updated = 0, duplicates = 0, replaced = 0;
  std::vector<std::uint32_t> failed;  // students, whose transcripts are as they were
};
// Hold Lock_Transcript. The lines are of one year and grade level, by student. When a course has been corrected in the
// other building, a new mark takes the place of the student's former one: that of the same term in a namesake which he
// doesn't have there. None: no line was written, and the user has been told.
std::optional<WrittenLines> ImportFrom2ndBuilding_WriteLines(const MappedLines&);
}  // namespace buildingimport
