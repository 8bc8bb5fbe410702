#include "testscores/records/score_entries.h"

#include <algorithm>

#include "session/codes/test_codes.h"
#include "students/records/grad_standards.h"

namespace testscores {
namespace {
int recordTypeOf(const ScoreEntry& entry) {
  const MainResultKind* kind = FindMainResultKind(entry.Test.view());
  return kind ? kind->recordType : 0;
}

ScoreEntry entryOf(const StandardsBasicRow& result, const MainResultKind& kind, int place) {
  ScoreEntry entry{{.StuRefNum = result.StuRefNum, .Date = result.TestDate, .IsUsed = true},
                   result.TestName,
                   result.BasicResult,
                   result.ProfLevel,
                   place};
  entry.Test = kind.code;
  entry.Score = std::to_string(result.TestScore);
  entry.TestScoresComment = result.Comment.view();
  if (entry.isMca()) entry.Grade = std::to_string(result.GradeLevel);
  return entry;
}

StandardsBasicRow resultOf(const ScoreEntry& entry, const MainResultKind& kind) {
  StandardsBasicRow result{.StuRefNum = entry.StuRefNum,
                           .RecordType = kind.recordType,
                           .BasicTest = kind.subject,
                           .BasicResult = entry.Result,
                           .TestDate = entry.Date,
                           .TestScore = static_cast<std::int16_t>(Num_FromText(entry.Score)),
                           .TestName = entry.TestName};
  result.Comment = entry.TestScoresComment.view();
  if (entry.isMca()) {
    result.GradeLevel = static_cast<std::int16_t>(Num_FromText(entry.Grade));
    result.ProfLevel = entry.ProfLevel;
  }
  return result;
}

std::vector<ScoreEntry> entriesOfTest(const StudentScores& student, std::string_view code) {
  std::vector<ScoreEntry> entries;
  if (const MainResultKind* kind = FindMainResultKind(code)) {
    for (int place = 0; place < std::ssize(student.results); ++place)
      if (const auto& result = student.results[place];
          result.RecordType == kind->recordType && result.BasicTest == kind->subject)
        entries.push_back(entryOf(result, *kind, place));
  } else {
    for (int place = 0; place < std::ssize(student.scores); ++place)
      if (student.scores[place].Test.view() == code) entries.push_back({student.scores[place], {}, 0, 0, place});
  }
  std::ranges::stable_sort(entries, std::greater(), &ScoreEntry::Date);
  return entries;
}

template <class Row>
void put(std::vector<Row>& rows, int place, const Row& row) {
  if (place < 0)
    rows.push_back(row);
  else
    rows[place] = row;
}
}  // namespace

bool ScoreEntry::isMainResult() const { return recordTypeOf(*this) != 0; }
bool ScoreEntry::isBst() const { return recordTypeOf(*this) == BstRecord; }
bool ScoreEntry::isMca() const { return recordTypeOf(*this) == McaRecord; }
std::string ScoreEntry::scoreText() const { return isBst() ? FormatScoreTenths(Num_FromText(Score)) : Score.str(); }

std::vector<ScoreEntry> ListScores(const StudentScores& student, Categories categories) {
  std::vector<ScoreEntry> listed;
  for (const TestCodeEntry* test : TestCodeListOrder()) {
    const std::vector<ScoreEntry> entries = entriesOfTest(student, test->code);
    if (!entries.empty() && (categories == Categories::All || IsTestCodeInUse(test->code)))
      listed.insert(listed.end(), entries.begin(), entries.end());
  }
  return listed;
}

std::string ScoresSummary(const StudentScores& student, Categories categories, int listed) {
  const int total = static_cast<int>(student.scores.size() + student.results.size());
  return categories == Categories::All ? Fmt("Total number of test scores: %d", total)
                                       : Fmt("Displaying %d test score records out of %d total", listed, total);
}

void PutScore(StudentScores& student, const ScoreEntry& entry) {
  if (const MainResultKind* kind = FindMainResultKind(entry.Test.view()))
    put(student.results, entry.place, resultOf(entry, *kind));
  else
    put<TestScoreRec>(student.scores, entry.place, entry);
}

void RemoveScore(StudentScores& student, const ScoreEntry& entry) {
  if (entry.isMainResult())
    student.results.erase(student.results.begin() + entry.place);
  else
    student.scores.erase(student.scores.begin() + entry.place);
}

}  // namespace testscores
