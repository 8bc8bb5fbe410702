#pragma once
// One student's test scores, of all years. When something fails the user has been told.
#include <optional>
#include <string>
#include <vector>

#include "sql/tables/Sql_Standards.h"
#include "sql/tables/Sql_TestScores.h"

enum : std::uint8_t { WholeDate = 0, MonthAndYearOnly = 1, YearOnly = 2 };  // a score's DateType
std::string FormatTestScoreDate(Seconds1904, int dateType);  // "03/15/17", "03/17", "2017"; no date: empty

struct StudentScores {
  std::vector<TestScoreRec> scores;        // also of tests that no table knows
  std::vector<StandardsBasicRow> results;  // in Minnesota: the main results of BST-GRAD and MCA
  bool operator==(const StudentScores&) const = default;
};

bool EnsureTestScoresTable();  // in Minnesota that of the results too. Outside of transactions
std::optional<StudentScores> ReadStudentTestScores(std::uint32_t stuRefNum);
// Others enter scores of the same student, too: what was done here to `stored` goes into what he has by now, all or
// nothing, and then both are what is stored.
bool SaveStudentTestScores(std::uint32_t stuRefNum, StudentScores& edited, StudentScores& stored);
