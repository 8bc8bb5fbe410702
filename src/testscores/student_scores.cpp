#include "testscores/student_scores.h"

#include <algorithm>

#include "session/ensure_tables.h"
#include "sql/connection.h"
#include "sql/errors.h"
#include "sql/save_lock.h"
#include "students/records/grad_standards.h"
#include "students/records/student_records.h"

namespace {

std::vector<StandardsBasicRow> resultsOfType(const StudentScores& student, int recordType) {
  std::vector<StandardsBasicRow> results = student.results;
  std::erase_if(results, [=](const StandardsBasicRow& result) { return result.RecordType != recordType; });
  return results;
}
}  // namespace

std::string FormatTestScoreDate(Seconds1904 date, int dateType) {
  if (date == 0) return "";
  const DateTimeFields day = Date_SecondsToRecord(date);
  if (dateType == MonthAndYearOnly) return Fmt("%02d/%02d", day.month, day.year % 100);
  return dateType == YearOnly ? std::to_string(day.year) : Date_ToText(date);
}

bool EnsureTestScoresTable() {
  return SqlEnsureTableExists(names::TestScores) &&
         (StateSelector != Minnesota || SqlEnsureTableExists(names::Standards_Basic));
}

std::optional<StudentScores> ReadStudentTestScores(std::uint32_t stuRefNum) {
  SqlErrorList errors;
  StudentScores student;
  if (!SqlSucceededOrTold(SqlFetchByStuRefNum_TestScores(errors, stuRefNum, student.scores), errors,
                          "An error occurred reading a Test Scores record."))
    return {};
  if (StateSelector == Minnesota &&
      !SqlSucceededOrTold(SqlFetchByStuRefNum_Standards_Basic(errors, stuRefNum, student.results), errors,
                          "Error reading Student Standards information."))
    return {};
  std::erase_if(student.scores, [](const TestScoreRec& score) { return !score.IsUsed; });
  std::erase_if(student.results, [](const StandardsBasicRow& result) {
    return result.RecordType != BstRecord && result.RecordType != McaRecord;
  });
  return student;
}

namespace {
Rc write(SqlErrorList& errors, std::uint32_t stuRefNum, const StudentScores& edited, const StudentScores& stored) {
  if (edited.scores != stored.scores)
    if (const Rc rc = SqlWriteStudent_TestScores(errors, stuRefNum, edited.scores); !SqlSucceeded(rc)) return rc;
  for (const int type : {BstRecord, McaRecord}) {
    const std::vector<StandardsBasicRow> results = resultsOfType(edited, type);
    if (results == resultsOfType(stored, type)) continue;
    if (const Rc rc = SqlWriteRecordType_Standards_Basic(errors, stuRefNum, type, results); !SqlSucceeded(rc))
      return rc;
  }
  return 0;
}
}  // namespace

bool SaveStudentTestScores(std::uint32_t stuRefNum, StudentScores& edited, StudentScores& stored) {
  LockedSubjects subjects;
  if (edited.scores != stored.scores) subjects.push_back(&names::Lock_TestScoresFile);
  if (edited.results != stored.results) subjects.push_back(&names::Lock_Standards);
  const auto join = [&](const StudentScores& latest, Overlap& both) {
    using Row = TestScoreRec;
    const auto isOfDay = [](const Row& a, const Row& b) { return a.Test == b.Test && a.Date == b.Date; };
    const SameRow<Row> same{.byKey = isOfDay,
                            .byRest = [](const Row& a, const Row& b) { return a.Test == b.Test && a.Score == b.Score; },
                            .areUnique = false,
                            .byMeaning = isOfDay};
    return StudentScores{JoinRows(latest.scores, stored.scores, edited.scores, same, both),
                         JoinRows(latest.results, stored.results, edited.results, SameTestResult(), both)};
  };
  const auto store = [&](SqlErrorList& errors, const StudentScores& joined, const StudentScores& latest) {
    const Rc rc = RefuseGoneStudent(errors, stuRefNum);
    return SqlSucceeded(rc) ? write(errors, stuRefNum, joined, latest) : rc;
  };
  const std::optional<StudentScores> saved = SaveJoined(
      subjects, [&] { return ReadStudentTestScores(stuRefNum); }, join, store, "this student's test scores",
      "There was a problem writing a Test Scores record.");
  if (saved) edited = stored = *saved;
  return saved.has_value();
}
