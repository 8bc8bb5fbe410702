#include "state/minnesota/graduation/results/student_results.h"

#include "sql/connection.h"
#include "students/grad_standards.h"

namespace graduation {
namespace {
// The year lies in the student's own row, which another desk may hold: it is written only when it has changed.
template <class Row>
bool save(const StudentResults<Row>& edited, const StudentResults<Row>& stored,
          const std::function<Rc(SqlErrorList&)>& writeRows) {
  SqlErrorList errors;
  const auto write = [&] {
    AllOrNothing writing;
    Rc rc = writeRows(errors);
    if (SqlSucceeded(rc) && edited.year != 0 && edited.year != stored.year)
      rc = SqlSetStudentGSY_Standards_Basic(errors, edited.stuRefNum, edited.year);
    if (SqlSucceeded(rc) && edited.narrative != stored.narrative)
      rc = SqlWriteStudent_Standards_Narratives(errors, {edited.stuRefNum, edited.narrative});
    return SqlSucceeded(rc) ? writing.commit(errors) : rc;
  };
  return WasWritten(write(), errors);
}
}  // namespace

std::optional<StudentTests> ReadTestResults(std::uint32_t stuRefNum, int recordType) {
  auto rows = ReadGradStandardsRecord(stuRefNum, recordType);
  const auto year = rows ? GetStudentGradStandardYear(stuRefNum) : std::nullopt;
  if (!year) return {};
  return StudentTests{stuRefNum, std::move(*rows), *year, {}};
}

bool SaveTestResults(const StudentTests& edited, const StudentTests& stored, int recordType) {
  return save(edited, stored, [&](SqlErrorList& errors) {
    return SqlWriteRecordType_Standards_Basic(errors, edited.stuRefNum, recordType, edited.rows);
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
  return save(edited, stored, [&](SqlErrorList& errors) {
    return SqlWriteStudent_Standards_High(errors, edited.stuRefNum, edited.rows);
  });
}
}  // namespace graduation
