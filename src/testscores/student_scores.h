#pragma once
// One student's test scores from all years. If something fails, the user has been told.
#include <optional>
#include <string>
#include <vector>

#include "sql/tables/Sql_Standards.h"
#include "sql/tables/Sql_TestScores.h"

enum : std::uint8_t { WholeDate = 0, MonthAndYearOnly = 1, YearOnly = 2 };  // a score's DateType
std::string FormatTestScoreDate(Seconds1904, int dateType);  // "03/15/17", "03/17", "2017"; no date: empty

struct StudentScores {
  std::vector<TestScoreRec> scores;        // even for tests that no table has
  std::vector<StandardsBasicRow> results;  // in Minnesota: the main results of BST-GRAD and MCA
  bool operator==(const StudentScores&) const = default;
};

bool EnsureTestScoresTable();  // in Minnesota also the results table. Call outside transactions
std::optional<StudentScores> ReadStudentTestScores(std::uint32_t stuRefNum);
// Others may enter scores for the same student. Merges the changes from `stored` to `edited` into the latest scores,
// all or nothing. Then both hold what is stored.
bool SaveStudentTestScores(std::uint32_t stuRefNum, StudentScores& edited, StudentScores& stored);
