#include "state/minnesota/graduation/results/student_results.h"

#include "sql/connection.h"
#include "sql/save_lock.h"
#include "students/grad_standards.h"

namespace graduation {
namespace {
// What was typed here, unless only others have changed it.
template <class Value>
Value joinedValue(const Value& latest, const Value& stored, const Value& now, bool& bothChangedIt) {
  if (now == stored) return latest;
  bothChangedIt |= latest != stored && latest != now;
  return now;
}

// The year lies in the student's own row, which another desk may hold: it is written only when it has changed.
template <class Row, class Read, class IsSame>
bool save(StudentResults<Row> edited, const StudentResults<Row>& stored, const Read& read, const IsSame& isSame,
          const std::function<Rc(SqlErrorList&, const std::vector<Row>&)>& writeRows) {
  using Results = StudentResults<Row>;
  if (edited.year == 0) edited.year = stored.year;
  const auto join = [&](const Results& latest, bool& replacesOthers) {
    return Results{edited.stuRefNum, JoinRows(latest.rows, stored.rows, edited.rows, isSame, false, replacesOthers),
                   joinedValue(latest.year, stored.year, edited.year, replacesOthers),
                   joinedValue(latest.narrative, stored.narrative, edited.narrative, replacesOthers)};
  };
  const auto write = [&](SqlErrorList& errors, const Results& joined, const Results& latest) {
    AllOrNothing writing;
    Rc rc = writeRows(errors, joined.rows);
    if (SqlSucceeded(rc) && joined.year != latest.year)
      rc = SqlSetStudentGSY_Standards_Basic(errors, joined.stuRefNum, joined.year);
    if (SqlSucceeded(rc) && joined.narrative != latest.narrative)
      rc = SqlWriteStudent_Standards_Narratives(errors, {joined.stuRefNum, joined.narrative});
    return SqlSucceeded(rc) ? writing.commit(errors) : rc;
  };
  return SaveJoined({&names::Lock_Standards}, read, join, write, "this student's results",
                    "There was a problem writing a Student Graduation Standard record.")
      .has_value();
}
}  // namespace

std::optional<StudentTests> ReadTestResults(std::uint32_t stuRefNum, int recordType) {
  auto rows = ReadGradStandardsRecord(stuRefNum, recordType);
  const auto year = rows ? GetStudentGradStandardYear(stuRefNum) : std::nullopt;
  if (!year) return {};
  return StudentTests{stuRefNum, std::move(*rows), *year, {}};
}

bool SaveTestResults(const StudentTests& edited, const StudentTests& stored, int recordType) {
  return save<StandardsBasicRow>(
      edited, stored, [&] { return ReadTestResults(edited.stuRefNum, recordType); }, IsSameTest,
      [&](SqlErrorList& errors, const std::vector<StandardsBasicRow>& rows) {
        return SqlWriteRecordType_Standards_Basic(errors, edited.stuRefNum, recordType, rows);
      });
}

std::optional<StudentStandards> ReadHighStandards(std::uint32_t stuRefNum) {
  auto rows = ReadHighStandardsRecord(stuRefNum);
  const auto year = rows ? GetStudentGradStandardYear(stuRefNum) : std::nullopt;
  const auto narrative = year ? GetStudentNarrative(stuRefNum) : std::nullopt;
  if (!narrative) return {};
  return StudentStandards{stuRefNum, std::move(*rows), *year, *narrative};
}

bool SaveHighStandards(const StudentStandards& edited, const StudentStandards& stored) {
  const auto isSame = [](const StandardsHighRow& a, const StandardsHighRow& b) {
    return a.HighStandardNum == b.HighStandardNum && a.TestDate == b.TestDate;
  };
  return save<StandardsHighRow>(
      edited, stored, [&] { return ReadHighStandards(edited.stuRefNum); }, isSame,
      [&](SqlErrorList& errors, const std::vector<StandardsHighRow>& rows) {
        return SqlWriteStudent_Standards_High(errors, edited.stuRefNum, rows);
      });
}
}  // namespace graduation
