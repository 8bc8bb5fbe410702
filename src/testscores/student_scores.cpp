#include "testscores/student_scores.h"

#include <algorithm>

#include "session/ensure_tables.h"
#include "sql/connection.h"
#include "sql/errors.h"
#include "students/grad_standards.h"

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

bool WriteStudentTestScores(std::uint32_t stuRefNum, const StudentScores& edited, const StudentScores& stored) {
  SqlErrorList errors;
  const auto write = [&] {
    AllOrNothing writing;
    if (edited.scores != stored.scores)
      if (const Rc rc = SqlWriteStudent_TestScores(errors, stuRefNum, edited.scores); !SqlSucceeded(rc)) return rc;
    for (const int type : {BstRecord, McaRecord}) {
      const std::vector<StandardsBasicRow> results = resultsOfType(edited, type);
      if (results == resultsOfType(stored, type)) continue;
      if (const Rc rc = SqlWriteRecordType_Standards_Basic(errors, stuRefNum, type, results); !SqlSucceeded(rc))
        return rc;
    }
    return writing.commit(errors);
  };
  return SqlSucceededOrTold(write(), errors, "There was a problem writing a Test Scores record.");
}
