#pragma once
// The figures of the query's report, tallied as lists tally them: how many scores reach a mark, and whose.
#include <span>
#include <string>
#include <vector>

#include "platform/dates.h"
#include "sql/tables/Sql_TestScores.h"
#include "testscores/gender_tally.h"

namespace testscores {

struct ScoresQuery : ScoreRangeOf<int> {
  std::string test;                        // its code; empty: none
  Seconds1904 startDate = 0, endDate = 0;  // days, both included
  int startGrade = 0, endGrade = 12;       // when the test was taken
  bool includeSummary = false, includeStudentList = false;
  bool operator==(const ScoresQuery&) const = default;
};

struct QueryCounts {
  struct Student {
    int recordNumber;
    std::vector<TestScoreRec> scores;  // also those below the mark; the newest first
  };
  GenderTally tally;
  std::vector<Student> students;  // who reached the mark, by grade and name
};
QueryCounts CountScores(const ScoresQuery&, std::span<const TestScoreRec>, std::vector<int> recordNumbers);

}  // namespace testscores
