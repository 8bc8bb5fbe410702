#include "testscores/query/query_counts.h"

#include <algorithm>

#include "platform/days.h"
#include "session/student_index.h"

namespace testscores {
namespace {

bool isAskedFor(const ScoresQuery& query, const TestScoreRec& score) {
  if (!score.IsUsed || query.test.empty() || score.Test.view() != query.test) return false;
  const int grade = Num_FromText(score.Grade);
  const Seconds1904 day = Day_Start(score.Date);
  return grade >= query.startGrade && grade <= query.endGrade && day >= query.startDate && day <= query.endDate;
}
}  // namespace

QueryCounts CountScores(const ScoresQuery& query, std::span<const TestScoreRec> all, std::vector<int> recordNumbers) {
  std::unordered_map<std::uint32_t, std::vector<TestScoreRec>> taken;
  for (const TestScoreRec& score : all)
    if (isAskedFor(query, score)) taken[score.StuRefNum].push_back(score);
  std::erase_if(recordNumbers, [&](int student) { return !taken.contains(MemoryList[student].StuRefNum); });
  std::ranges::stable_sort(recordNumbers, CompareStudents_GradeName);

  QueryCounts counts;
  for (const int student : recordNumbers) {
    std::vector<TestScoreRec>& scores = taken[MemoryList[student].StuRefNum];
    bool reached = false;
    for (const TestScoreRec& score : scores) {
      const int points = Num_FromText(score.Score);  // decimals don't count
      counts.tally.add(Num_FromText(score.Grade), query.holds(points), MemoryList[student].Gender);
      reached = reached || query.holds(points);
    }
    std::ranges::stable_sort(scores, std::greater(), &TestScoreRec::Date);
    if (reached) counts.students.push_back({student, std::move(scores)});
  }
  return counts;
}

}  // namespace testscores
