#include "state/minnesota/graduation/results/student_results.h"

#include "sql/connection.h"
#include "sql/save_lock.h"
#include "students/records/grad_standards.h"
#include "students/records/student_records.h"

namespace graduation {
namespace {
// The year is in the student's own row, which another user may hold. It is written only if it has changed.
template <class Row, class Read>
bool save(StudentResults<Row> edited, const StudentResults<Row>& stored, const Read& read, const SameRow<Row>& same,
          const std::function<Rc(SqlErrorList&, const std::vector<Row>&)>& writeRows) {
  using Results = StudentResults<Row>;
  if (edited.year == 0) edited.year = stored.year;
  const auto join = [&](const Results& latest, Overlap& both) {
    return Results{edited.stuRefNum, JoinRows(latest.rows, stored.rows, edited.rows, same, both),
                   JoinValue(latest.year, stored.year, edited.year, both),
                   JoinValue(latest.narrative, stored.narrative, edited.narrative, both)};
  };
  const auto write = [&](SqlErrorList& errors, const Results& joined, const Results& latest) {
    Rc rc = RefuseGoneStudent(errors, joined.stuRefNum);
    if (SqlSucceeded(rc)) rc = writeRows(errors, joined.rows);
    if (SqlSucceeded(rc) && joined.year != latest.year)
      rc = SqlSetStudentGSY_Standards_Basic(errors, joined.stuRefNum, joined.year);
    if (SqlSucceeded(rc) && joined.narrative != latest.narrative)
      rc = SqlWriteStudent_Standards_Narratives(errors, {joined.stuRefNum, joined.narrative});
    return rc;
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
      edited, stored, [&] { return ReadTestResults(edited.stuRefNum, recordType); }, SameTestResult(),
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
  using Row = StandardsHighRow;
  const auto isOfStandard = [](const Row& a, const Row& b) { return a.HighStandardNum == b.HighStandardNum; };
  const SameRow<Row> same{
      .byKey = [=](const Row& a, const Row& b) { return isOfStandard(a, b) && a.TestDate == b.TestDate; },
      .byRest = isOfStandard,
      .areUnique = false,
      .byMeaning = isOfStandard};
  return save<StandardsHighRow>(
      edited, stored, [&] { return ReadHighStandards(edited.stuRefNum); }, same,
      [&](SqlErrorList& errors, const std::vector<StandardsHighRow>& rows) {
        return SqlWriteStudent_Standards_High(errors, edited.stuRefNum, rows);
      });
}
}  // namespace graduation
