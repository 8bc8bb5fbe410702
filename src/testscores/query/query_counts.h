#pragma once
// The figures of the query's report: how many scores reach a mark, and whose. Lists tally them the same way.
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
    std::vector<TestScoreRec> scores;  // even those below the mark; newest first
  };
  GenderTally tally;
  std::vector<Student> students;  // those who reached the mark, by grade and name
};
QueryCounts CountScores(const ScoresQuery&, std::span<const TestScoreRec>, std::vector<int> recordNumbers);

}  // namespace testscores
