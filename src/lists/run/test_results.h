#pragma once
// The students' results in the tests that a list asks for. The main scores of Minnesota's state tests are stored with
// the graduation standards; all others are in the table of test scores.
#include <optional>
#include <unordered_map>
#include <vector>

#include "lists/definition/list_definition.h"
#include "sql/tables/Sql_Standards.h"
#include "sql/tables/Sql_TestScores.h"

namespace lists {

class TestResults {
 public:
  static std::optional<TestResults> load(std::vector<TestScoreCriterion>);  // none: the user has been told
  TestResults(std::vector<TestScoreCriterion> = {}, const std::vector<TestScoreRec>& = {},
              const std::vector<StandardsBasicRow>& = {});

  bool anyOf(std::uint32_t stuRefNum) const;  // within a criterion's dates and grades, whatever the score
  // For each criterion, the results whose scores pass: all of them, the best or the latest.
  std::vector<std::vector<ListTestResult>> listed(std::uint32_t stuRefNum) const;
  std::vector<ListTestResult> tallied(std::uint32_t stuRefNum) const;  // for the first criterion, passing or not

 private:
  struct Result : ListTestResult {
    double stored;  // BST scores are stored in tenths; Best and Most Recent compare them that way
  };
  struct Test {
    TestScoreCriterion criterion;
    std::unordered_map<std::uint32_t, std::vector<Result>> students{};

    void take(const TestScoreRec&), take(const StandardsBasicRow&);
    std::vector<ListTestResult> queried(std::uint32_t stuRefNum, const ScoreRange&) const;
  };
  std::vector<Test> tests_;
};

}  // namespace lists
