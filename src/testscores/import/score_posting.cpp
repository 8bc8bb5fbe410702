#include "testscores/import/score_posting.h"

#include <algorithm>
#include <map>

#include "platform/days.h"
#include "platform/progress.h"
#include "students/student_values.h"
#include "testscores/import/student_match.h"

namespace testscores {
namespace {
constexpr std::size_t studentsAtOnce = 250;

struct StudentRecords {
  const StudentSummaryRecord* student;
  std::vector<const ResultRecord*> records;
};

bool gradeFitsTest(int grade, TestImportType type) {
  if (type == TestImportType::Ited) return grade >= 9 && grade <= 12;
  return type != TestImportType::Itbs || (grade >= 0 && grade <= 8);
}

std::vector<const ResultRecord*> inPostingOrder(const std::vector<ResultRecord>& records, TestImportType type) {
  std::vector<const ResultRecord*> ordered;
  for (const ResultRecord& record : records) ordered.push_back(&record);
  if (type != TestImportType::Dibels)
    std::ranges::stable_sort(ordered, [](const ResultRecord* a, const ResultRecord* b) {
      const int order = Str_CompareNoCase(a->lastName, b->lastName);
      return (order != 0 ? order : Str_CompareNoCase(a->firstName, b->firstName)) < 0;
    });
  return ordered;
}

std::string whoFits(const std::vector<const StudentSummaryRecord*>& students) {
  std::string text;
  for (const StudentSummaryRecord* student : students)
    Str_AppendTo(text, ", ", Fmt("%d (grade %d)", student->StudentID, student->Grade));
  return text.empty() ? text : (students.size() == 1 ? ": fits student " : ": fits students ") + text;
}

std::vector<StudentRecords> matchStudents(const std::vector<ResultRecord>& records, const TestImportContext& context,
                                          Posting& posting) {
  StudentMatch match(context);
  std::vector<StudentRecords> students;
  std::map<std::uint32_t, std::size_t> placeOf;
  for (const ResultRecord* record : inPostingOrder(records, context.type)) {
    const int grade = Num_FromText(record->grade);
    if (!gradeFitsTest(grade, context.type)) {
      ++posting.gradeOutOfRangeCount;
    } else if (const StudentSummaryRecord* student = match.find(*record)) {
      const auto [place, isNew] = placeOf.emplace(student->StuRefNum, students.size());
      if (isNew) students.push_back({student});
      students[place->second].records.push_back(record);
      for (const std::string& name : record->unknownNames)
        if (!std::ranges::count(posting.unknownNames, name)) posting.unknownNames.push_back(name);
    } else {
      if (grade >= 0 && grade < std::ssize(posting.unmatchedByGrade)) ++posting.unmatchedByGrade[grade];
      const std::string line = record->listedAs + whoFits(match.undecided);
      if (posting.unmatched.empty() || posting.unmatched.back() != line) posting.unmatched.push_back(line);
    }
  }
  posting.metUnknownSsnFormat = match.metUnknownSsnFormat;
  return students;
}

// Minnesota sends corrections: its score replaces the one of the same test and day. Other files' scores are added.
void addScore(const TestScoreRec& score, bool corrects, std::vector<TestScoreRec>& scores, ScoreCounts& counts) {
  bool isKnown = false;
  for (TestScoreRec& held : scores) {
    if (!held.IsUsed || Day_Start(held.Date) != Day_Start(score.Date) || held.Test != score.Test) continue;
    if (corrects &&
        (held.Score != score.Score || held.TestScoresComment != score.TestScoresComment || held.Grade != score.Grade)) {
      held.Score = score.Score;
      held.TestScoresComment = score.TestScoresComment;
      held.Grade = score.Grade;
      ++counts.updatedCount;
      return;
    }
    isKnown = isKnown || held.Score == score.Score;
  }
  ++(isKnown ? counts.duplicateCount : counts.createdCount);
  if (!isKnown) scores.push_back(score);
}

void addScoresOf(const StudentRecords& records, std::vector<TestScoreRec>& scores, ScoreCounts& counts) {
  for (const ResultRecord* record : records.records)
    for (TestScoreRec score : record->scores) {
      score.StuRefNum = records.student->StuRefNum;
      score.Date = record->date;
      score.DateType = record->dateType;
      score.Grade = record->grade;
      addScore(score, record->dsr.has_value(), scores, counts);
    }
}

// Uses one transaction. The counts grow only after it has been committed.
bool store(std::span<const StudentRecords> students, ScoreCounts& committed, SqlErrorList& errors) {
  AllOrNothing writing;
  std::vector<std::int64_t> stuRefNums;
  for (const StudentRecords& records : students) stuRefNums.push_back(records.student->StuRefNum);
  std::vector<TestScoreRec> stored, added;
  if (!SqlSucceeded(SqlFetchOfStudents_TestScores(errors, stuRefNums, stored))) return false;

  ScoreCounts counts = committed;
  for (const StudentRecords& records : students) {
    const std::uint32_t stuRefNum = records.student->StuRefNum;
    const auto before = std::ranges::equal_range(stored, stuRefNum, {}, &TestScoreRec::StuRefNum);
    std::vector<TestScoreRec> scores(before.begin(), before.end());
    addScoresOf(records, scores, counts);
    if (std::equal(before.begin(), before.end(), scores.begin()))
      added.insert(added.end(), scores.begin() + std::ssize(before), scores.end());
    else if (!SqlSucceeded(SqlWriteStudent_TestScores(errors, stuRefNum, scores)))
      return false;
  }
  if (!SqlSucceeded(SqlInsert_TestScores(errors, added)) || !SqlSucceeded(writing.commit(errors))) return false;
  committed = counts;
  return true;
}
}  // namespace

Posting PostImportedTestScores(const std::vector<ResultRecord>& records, const TestImportContext& context) {
  Posting posting;
  const std::vector<StudentRecords> students = matchStudents(records, context, posting);
  const auto leaveOut = [&](const StudentRecords& left, const char* why) {
    posting.notStored.push_back(FormatStudentName_LastFirst(*left.student) + ": " + why);
  };
  Progress progress("Importing...", static_cast<int>(students.size()), true);
  std::size_t done = 0, oneByOneUntil = 0;  // after a failure, so that one student doesn't affect the others
  while (done < students.size() && SqlDefaultConnection && progress.Set(static_cast<int>(done))) {
    const std::size_t count = done < oneByOneUntil ? 1 : std::min(studentsAtOnce, students.size() - done);
    const auto next = std::span(students).subspan(done, count);
    SqlErrorList errors;
    if (store(next, posting, errors)) {
      for (const StudentRecords& stored : next)
        for (const ResultRecord* record : stored.records) posting.storedLines.insert(record->line);
      done += count;
    } else if (count > 1) {
      oneByOneUntil = done + count;
    } else {
      if (posting.notStored.empty()) DisplaySqlError("There was a problem writing a Test Scores record.", errors);
      leaveOut(students[done++], "the scores could not be stored.");
    }
  }
  while (done < students.size()) leaveOut(students[done++], "the import was stopped before this student.");
  return posting;
}
}  // namespace testscores
