#include "office/maintenance/mass_change.h"

#include "office/maintenance/column_progress.h"
#include "platform/progress.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/locks.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_Marss.h"
#include "students/records/record_repairs.h"

namespace {
const StudentSummaryRecord& student(int recordNumber) { return MemoryList[static_cast<std::size_t>(recordNumber)]; }

bool isHeld(Rc rc, const SqlErrorList& e) { return !SqlSucceeded(rc) && SqlStateToErrorCode(e) == SqlCode::Held; }

// Shows progress while the server is asked about each student; none for a few students.
class OneByOne {
 public:
  explicit OneByOne(const std::vector<int>& students)
      : progress_("Checking students...", std::ssize(students) > step ? static_cast<int>(students.size()) : 0) {}
  void next() {
    if (++done_ % step == 0) progress_.Set(done_);
  }

 private:
  static constexpr int step = 200;
  Progress progress_;
  int done_ = 0;
};
}  // namespace

std::uint32_t MassChange::keyOf(int recordNumber) const {
  return field_.table == &names::Students ? static_cast<std::uint32_t>(recordNumber) : StuRefNumOf(recordNumber);
}

Rc MassChange::select(SqlErrorList& e, int grade) {
  for (int n = 1; MemList_IsValidIndex(n); ++n)
    if (IsActiveStudentInBuilding(student(n)) && (grade == AllGrades || student(n).Grade == grade) &&
        (student(n).IsMember || !field_.ofMembers))
      students_.push_back(n);
  std::vector<StudentValue> rows;
  Rc rc = passOverHeld(e, *field_.table);
  if (SqlSucceeded(rc) && field_.ofStudent) rc = passOverHeld(e, names::Students);
  if (SqlSucceeded(rc)) rc = SqlFetchColumn(e, *field_.table, field_.column, rows);
  for (const auto& [key, value] : rows) {
    ++stored_[key].rows;
    stored_[key].anyEmpty |= field_.isEmpty(value);
  }
  for (std::vector<int>* all : {&students_, &heldByOthers_}) std::erase_if(*all, [&](int n) { return !changes(n); });
  return rc;
}

// Locks all rows together, or student by student if another user holds one.
Rc MassChange::passOverHeld(SqlErrorList& e, const TableName& table) {
  const NoLockWait atOnce;
  if (const Rc rc = SqlLockAllRows(e, table); !isHeld(rc, e)) return rc;
  std::vector<int> locked;
  OneByOne progress(students_);
  for (const int n : students_) {
    progress.next();
    const Rc rc = SqlLockRowByKey(e, table, "StuRefNum", StuRefNumOf(n));
    if (SqlSucceeded(rc))
      locked.push_back(n);
    else if (isHeld(rc, e))
      heldByOthers_.push_back(n);
    else
      return rc;
  }
  students_ = std::move(locked);
  return 0;
}

bool MassChange::changesStoredRow(int recordNumber) const {
  const auto found = stored_.find(keyOf(recordNumber));
  return values_ == Overwrite || found == stored_.end() || found->second.anyEmpty;
}

// Status lines that a student does not use count as empty.
bool MassChange::changes(int recordNumber) const {
  return changesStoredRow(recordNumber) ||
         (field_.table == &names::Marss && stored_.at(keyOf(recordNumber)).rows < MaxMarssLines);
}

Rc MassChange::apply(SqlErrorList& e) const {
  std::vector<StudentValue> values;
  for (const int n : students_) values.push_back({keyOf(n), value_});
  const bool onlyEmptyLines = field_.table == &names::Marss && values_ == KeepStored;
  Rc rc = field_.table == &names::StuContactRefOther ? addPersonalRows(e) : Rc{0};
  if (SqlSucceeded(rc))
    rc = SetColumnWithProgress(e, *field_.table, field_.column, values,
                               onlyEmptyLines ? ColumnRows::Zero : ColumnRows::All);
  return SqlSucceeded(rc) && field_.ofStudent ? setTransportingDistrict(e) : rc;
}

Rc MassChange::addPersonalRows(SqlErrorList& e) const {
  std::vector<int> without = students_;
  std::erase_if(without, [&](int n) { return stored_.contains(keyOf(n)); });
  OneByOne progress(without);
  for (const int n : without) {
    progress.next();
    StudentContactRef personal;
    bool found = false;
    Rc rc = SqlFetchStudent_StuContactRef(e, personal, keyOf(n), found, true);
    personal.StuRefNum = keyOf(n);
    if (SqlSucceeded(rc)) rc = SqlSave_StudentContactRef(e, personal);
    if (!SqlSucceeded(rc)) return rc;
  }
  return 0;
}

// Number 0 means the district's own number and type. Store both first, or the one not changed here would be lost.
Rc MassChange::setTransportingDistrict(SqlErrorList& e) const {
  std::vector<GeneralStudentRow> general;
  std::vector<StudentValue> numbers, types, values;
  Rc rc = LoadFileIntoMem_GeneralStudent(e, general);
  general.resize(MemoryList.size());
  for (const int n : students_) {
    if (!changesStoredRow(n)) continue;
    const auto key = static_cast<std::uint32_t>(n);
    values.push_back({key, value_});
    if (general[key].TransportationDistrictNumber != 0) continue;
    NormaliseGeneralData(general[key]);
    numbers.push_back({key, Arg(general[key].TransportationDistrictNumber)});
    types.push_back({key, Arg(general[key].TransportationDistrictType)});
  }
  if (SqlSucceeded(rc)) rc = SetColumnWithProgress(e, names::Students, "TransportationDistrictNumber", numbers);
  if (SqlSucceeded(rc)) rc = SetColumnWithProgress(e, names::Students, "TransportationDistrictType", types);
  return SqlSucceeded(rc) ? SetColumnWithProgress(e, names::Students, field_.ofStudent, values) : rc;
}
