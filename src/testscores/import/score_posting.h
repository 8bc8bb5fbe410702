#pragma once
// Stores the records of a result file as their students' scores. Each student gets all or none, and scores that a
// student already has are not added again. An import that was stopped, or failed for some, can simply be repeated.
#include <array>
#include <set>
#include <string>
#include <vector>

#include "testscores/import/result_file.h"

namespace testscores {
struct ScoreCounts {
  int createdCount = 0, duplicateCount = 0, updatedCount = 0;
};
struct Posting : ScoreCounts {  // counts only what was committed
  int gradeOutOfRangeCount = 0;
  std::set<int> storedLines;           // of the file
  std::vector<std::string> unmatched;  // lines for the user, like the next two
  std::vector<std::string> notStored;  // students whose scores could not be read or written, or were not reached
  std::vector<std::string> unknownNames;
  std::array<int, 13> unmatchedByGrade{};
  bool metUnknownSsnFormat = false;
};

// Hold Lock_TestScoresFile. Shows its progress, and tells the user the first server error.
Posting PostImportedTestScores(const std::vector<ResultRecord>&, const TestImportContext&);
}  // namespace testscores
