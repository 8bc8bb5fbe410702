#include "discipline/discipline_records.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/days.h"
#include "session/ensure_tables.h"
#include "session/record_holder.h"
#include "session/rights.h"
#include "session/session.h"
#include "sql/save_lock.h"
#include "students/records/student_records.h"

namespace {
constexpr const char* readError = "Error reading a Discipline record.";
constexpr const char* noLongerExists = "This record no longer exists.";

void NormaliseDisciplineRecord(DisciplineRec& record) {
  for (std::int16_t* code : {&record.ViolationCode, &record.ConsequenceCode1, &record.ConsequenceCode2})
    if (*code < 0 || *code > LastDisciplineCode) *code = 0;
}

void tellFailure(const SqlErrorList& errors, std::string_view otherwise, std::int32_t recordNum) {
  TellHeldOrFailed(errors, "Please try again later.", {names::Discipline, recordNum, "this record"}, otherwise);
}

bool mayChange() {
  if (!MayChange(Right::Discipline)) Alert_ReadOnlyRights();
  return MayChange(Right::Discipline);
}
}  // namespace

bool SetDisciplineTableNames(std::int32_t building) {
  for (TableName* table : {&names::Consequences, &names::Violations, &names::Discipline}) {
    if (!SqlEnsureTableExists(*table)) return false;
    table->set(table->made(CurrentSchoolYear, building));
  }
  return true;
}

std::optional<DisciplineCodeTables> ReadViolationsAndConsequences() {
  DisciplineCodeTables tables;
  SqlErrorList errors;
  if (SqlSucceeded(SqlFetchAll_Consequences(errors, tables.consequences, false)) &&
      SqlSucceeded(SqlFetchAll_Violations(errors, tables.violations, false)))
    return tables;
  DisplaySqlError("Error reading discipline data.", errors);
  return {};
}

std::optional<DisciplineCodeTables> OpenDiscipline() {
  if (!MayRead(Right::Discipline)) return {};
  if (Login_IsDistrictLevel()) {
    WarningBox(DisciplineNeedsBuilding);
    return {};
  }
  if (!SetDisciplineTableNames(LoggedInBuilding())) return {};
  return ReadViolationsAndConsequences();
}

std::string DisciplinePeriod::daysText() const {
  if (to == 0) return Date_ToText(from) + " to date";
  return (from ? Date_ToText(from) + " " : "") + "to " + Date_ToText(to);
}

std::string DisciplinePeriod::includedText(std::string_view what) const {
  if (isAll()) return "Included: All " + std::string(what) + " to date.";
  return "Included: " + std::string(what) + (from ? " from " : " ") + daysText() + ".";
}

DisciplineQuery DisciplinePeriod::query() const {
  if (to == 0) return {.from = from};
  return {.from = std::min(from, to), .to = Day_End(std::max(from, to))};
}

std::optional<std::vector<DisciplineRec>> LoadDisciplineRecords(const DisciplineQuery& query) {
  std::vector<DisciplineRec> records;
  SqlErrorList errors;
  if (!SqlSucceededOrNoData(SqlFetchAll_Discipline(errors, records, query))) {
    DisplaySqlError(readError, errors);
    return {};
  }
  std::ranges::for_each(records, NormaliseDisciplineRecord);
  return records;
}

DisciplineRead ReadDisciplineRecord(std::int32_t recordNum, bool lock, DisciplineRec& record) {
  SqlErrorList errors;
  DisciplineRec stored;
  Rc rc = lock ? SqlStartTransaction(errors) : Rc{0};
  if (SqlSucceeded(rc)) rc = SqlFetchByRecordNum_Discipline(errors, stored, recordNum, lock);
  if (SqlSucceeded(rc)) {
    record = stored;
    NormaliseDisciplineRecord(record);
    return DisciplineRead::Found;
  }
  if (lock) ReleaseRows();
  if (SqlIsNoData(rc)) {
    WarningBox(noLongerExists);
    return DisciplineRead::Gone;
  }
  tellFailure(errors, readError, recordNum);
  return DisciplineRead::Failed;
}

namespace {
// The lock may have ended with the connection.
bool joinLatest(const DisciplineRec& asRead, DisciplineRec& record) {
  if (RowsStillLocked()) return true;
  ReleaseRows();
  DisciplineRec latest;
  if (ReadDisciplineRecord(record.RecordNum, true, latest) != DisciplineRead::Found) return false;
  using R = DisciplineRec;
  const auto join = [&](Overlap& both) {
    return JoinParts(latest, asRead, record, both, &R::ViolationCode, &R::ConsequenceCode1, &R::ConsequenceCode2,
                     &R::DateAndTime, &R::Locations, &R::ReportingPerson, &R::Comment1, &R::Comment2);
  };
  record = JoinOrAsk(join, "this record");
  return true;
}
}  // namespace

bool WriteDisciplineRecord(DisciplineRec& record, const DisciplineRec& asRead) {
  const bool isNew = record.RecordNum == 0;
  if (!mayChange() || (!isNew && !joinLatest(asRead, record))) return false;
  SqlErrorList errors;
  Rc rc = isNew ? RefuseGoneStudent(errors, record.StuRefNum) : Rc{0};
  if (SqlSucceeded(rc)) rc = SqlSaveRecord_Discipline(errors, record);
  if (SqlSucceeded(rc)) rc = SqlCommit(errors);
  if (SqlIsNoData(rc))
    WarningBox(noLongerExists);
  else if (!SqlSucceeded(rc))
    tellFailure(errors, "Error writing Discipline records.", record.RecordNum);
  if (!isNew && !SqlSucceeded(rc)) ReleaseRows();  // the next attempt joins again
  return SqlSucceeded(rc);
}

DisciplineDelete DeleteDisciplineRecord(const DisciplineRec& shown) {
  if (!mayChange()) return DisciplineDelete::Failed;
  DisciplineRec stored;
  const DisciplineRead read = ReadDisciplineRecord(shown.RecordNum, true, stored);
  if (read == DisciplineRead::Gone) return DisciplineDelete::Done;
  if (read == DisciplineRead::Failed) return DisciplineDelete::Kept;
  SqlErrorList errors;
  const bool isAsShown = stored == shown;
  const bool deleted = isAsShown && SqlSucceeded(SqlDelete_Discipline(errors, shown.RecordNum)) && CommitEdits();
  if (deleted) return DisciplineDelete::Done;
  ReleaseRows();
  if (isAsShown)
    tellFailure(errors, "Error deleting a Discipline record.", shown.RecordNum);
  else
    WarningBox("Someone else has changed this record meanwhile.  It has not been deleted: please look again.");
  return isAsShown ? DisciplineDelete::Failed : DisciplineDelete::Kept;
}

std::optional<int> DisciplineTime_Parse(std::string_view typed) {
  if (typed.empty() || typed == " ") return 0;
  std::string text = Str_UpperCopy(typed);
  if (text.size() > 2 && Char_IsDigit(text.end()[-3])) text.insert(text.size() - 2, " ");  // "9:30am"
  const std::size_t colon = text.find(':');
  const bool afternoon = text.ends_with(" PM");
  if (!afternoon && !text.ends_with(" AM")) return {};
  if (text.size() < 6 || colon == text.npos || colon != text.rfind(':') || colon == text.size() - 4) return {};
  const int hours = Num_FromText(text), minutes = Num_FromText(text.substr(colon + 1));
  if (hours < 1 || hours > 12 || minutes < 0 || minutes > 59) return {};
  return ((hours % 12 + (afternoon ? 12 : 0)) * 60 + minutes) * 60;
}
