#include "staff/staff_records.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dates.h"
#include "platform/text.h"
#include "session/rights.h"
#include "sql/locks.h"
#include "sql/queries.h"
#include "sql/tables/Sql_DeletedNumbers.h"

const TableName& StaffTableOf(const LicensedStaffRec&) { return names::Staff_Licensed; }
const TableName& StaffTableOf(const NonlicensedStaffRec&) { return names::Staff_Nonlicensed; }
const TableName& StaffTableOf(const StaffAssignmentRec&) { return names::Staff_Assignments; }

namespace {
struct Kind {
  const char *readError, *writeError;
};
Kind kindOf(const LicensedStaffRec&) {
  return {"Error reading Licensed Staff record.", "Error writing licensed staff."};
}
Kind kindOf(const NonlicensedStaffRec&) {
  return {"Error reading NonlicensedStaff record.", "Error writing nonlicensed staff."};
}
Kind kindOf(const StaffAssignmentRec&) {
  return {"Error reading Assignments record.", "Error writing Assignments record."};
}

Cond atIndex(int index) { return {"RecordNum=?", {Arg(index + 1)}}; }

template <class Record>
std::optional<std::vector<Record>> readAll(const Cond& where, std::string_view failure) {
  std::vector<Record> records;
  SqlErrorList errors;
  if (SqlSucceeded(Record::table().all(errors, {.where = where, .order = "RecordNum"}, records))) return records;
  DisplaySqlError(failure, errors);
  return {};
}

template <class Record>
std::optional<std::vector<Record>> readByName(std::string_view failure) {
  std::optional<std::vector<Record>> records = readAll<Record>({}, failure);
  if (records) std::ranges::stable_sort(*records, {}, StaffNameKey);
  return records;
}

// Makes sure that no assignment is left without its person.
Rc checkOwner(SqlErrorList& errors, const StaffAssignmentRec& assignment) {
  bool exists = false;
  const Rc rc = SqlKeyExists(errors, {names::Staff_Licensed, "RecordNum", assignment.ParentStaffRecNum + 1}, exists);
  if (!SqlSucceeded(rc) || exists) return rc;
  AddProgramErrorToErrorList(errors, "This staff member has been deleted.");
  return -1;
}

template <class Record>
Rc insertAsNext(SqlErrorList& errors, Record& record) {
  constexpr int tries = 5;  // other users may take the number first
  Rc rc = 0;
  if constexpr (std::is_same_v<Record, StaffAssignmentRec>) rc = checkOwner(errors, record);
  if (!SqlSucceeded(rc)) return rc;
  for (int tried = 0; tried < tries; ++tried) {
    std::uint32_t next = 0;
    rc = SqlGetNextKey(errors, next, StaffTableOf(record), "RecordNum");
    record.Index = static_cast<std::int16_t>(next - 1);
    if (SqlSucceeded(rc)) rc = Record::table().insert(errors, record);
    if (SqlSucceeded(rc) || SqlStateToErrorCode(errors) != SqlCode::DuplicateKey) break;
  }
  return rc;
}

bool writeWhole(std::string_view failure, const std::function<Rc(SqlErrorList&)>& write) {
  if (!StateDataWritableFlag) {
    Alert_ReadOnlyRights();
    return false;
  }
  SqlErrorList errors;
  AllOrNothing writing;
  if (SqlSucceededOrNoData(write(errors)) && SqlSucceeded(writing.commit(errors))) return true;
  DisplaySqlError(failure, errors);
  return false;
}
}  // namespace

std::optional<std::string> StaffBirthDate(std::string_view typed) {
  std::string text = Str_Trim(typed);
  if (text.size() == 8 && Str_IsDigits(text)) text = text.substr(4, 2) + "/" + text.substr(6) + "/" + text.substr(0, 4);
  Seconds1904 date = 0;
  if (Date_FromField(text, BirthDateRule, date) > Typed::Valid) return {};
  const DateTimeFields day = Date_SecondsToRecord(date);
  return date ? Fmt("%04d%02d%02d", day.year, day.month, day.day) : "";
}

std::string StaffNameKey(const StaffPerson& person) {
  return Str_UpperCopy(person.StaffLastName.str() + ", " + person.StaffFirstName.str());
}

std::optional<std::vector<LicensedStaffRec>> ReadLicensedStaffList() {
  return readByName<LicensedStaffRec>("Error reading licensed staff records.");
}

std::optional<std::vector<NonlicensedStaffRec>> ReadNonlicensedStaffList() {
  return readByName<NonlicensedStaffRec>("Error reading nonlicensed staff records.");
}

std::optional<std::vector<StaffAssignmentRec>> ReadStaffAssignmentsOfStaff(int licensedStaff) {
  return readAll<StaffAssignmentRec>(StaffAssignmentRec::of(licensedStaff), "Error reading Assignments record.");
}

template <class Record>
bool ReadStaffRecord(int index, std::optional<Record>& record) {
  SqlErrorList errors;
  const Rc rc = Record::table().one(errors, {.where = atIndex(index)}, record.emplace());
  if (!SqlSucceeded(rc)) record.reset();
  return SqlSucceededOrNoData(rc) || SqlSucceededOrTold(rc, errors, kindOf(Record{}).readError);
}

template <class Record>
bool AddStaffRecord(Record& record) {
  return writeWhole(kindOf(record).writeError, [&](SqlErrorList& errors) { return insertAsNext(errors, record); });
}

template <class Record>
bool SaveStaffRecord(const Record& record) {
  return writeWhole(kindOf(record).writeError, [&](SqlErrorList& errors) {
    return Record::table().update(errors, record, atIndex(record.Index));
  });
}

template <class Record>
bool DeleteStaffRecord(const Record& record) {
  return writeWhole(kindOf(record).writeError, [&](SqlErrorList& errors) {
    Rc rc = 0;
    if constexpr (std::is_same_v<Record, LicensedStaffRec>)
      rc = SqlRemoveNumbered(errors, StaffAssignmentRec::table(), StaffAssignmentRec::of(record.Index));
    return SqlSucceededOrNoData(rc) ? SqlRemoveNumbered(errors, Record::table(), atIndex(record.Index)) : rc;
  });
}

#define FOR_KIND(Record)                                      \
  template bool ReadStaffRecord(int, std::optional<Record>&); \
  template bool AddStaffRecord(Record&);                      \
  template bool SaveStaffRecord(const Record&);               \
  template bool DeleteStaffRecord(const Record&)
FOR_KIND(LicensedStaffRec);
FOR_KIND(NonlicensedStaffRec);
FOR_KIND(StaffAssignmentRec);
