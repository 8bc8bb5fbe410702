#include "students/records/lunch_records.h"

#include "platform/dates.h"
#include "session/student_index.h"
#include "sql/errors.h"
#include "sql/lock_holder.h"
#include "sql/tables/chosen_lunch_rows.h"

bool LockStudentLunchRecord(int recordNumber) {
  SqlErrorList e;
  const auto lock = [&](SqlErrorList& errors) { return SqlLockRow_StudentLunch(errors, StuRefNumOf(recordNumber)); };
  if (SqlSucceeded(SqlLockRows(e, lock))) return true;
  if (SqlStateToErrorCode(e) != SqlCode::Held) DisplaySqlError("An error occurred locking a student lunch record.", e);
  return false;
}

namespace {
// Only a row can be locked, and early in a year most students have none: they get one.
Rc lockEverybody(SqlErrorList& e) {
  if (const Rc rc = SqlLockAllRows(e, names::StudentLunch); !SqlSucceeded(rc)) return rc;
  std::unordered_map<std::uint32_t, StudentLunchRecord> stored;
  if (const Rc rc = SqlFetchAll_StudentLunch(e, stored); !SqlSucceeded(rc)) return rc;
  std::map<std::uint32_t, std::int64_t> missing;
  for (const StudentSummaryRecord& student : MemoryList)
    if (student.IsInUse && !stored.contains(student.StuRefNum)) missing[student.StuRefNum] = 0;
  return missing.empty() ? 0 : SqlAddToBalances_StudentLunch(e, missing);
}
}  // namespace

bool LockAllStudentLunchRecords() {
  return SqlWaitForStudents(names::StudentLunch, "", lockEverybody,
                            "Waiting to lock the Student Lunch record for all students.",
                            "Student Lunch records are locked.");
}

Rc LockFreeLunchRecords(SqlErrorList& e, std::vector<std::uint32_t>& held) {
  constexpr int attempts = 10, ticksBetween = 6;
  Rc rc = SqlLockRows(e, [&](SqlErrorList& errors) { return SqlLockFree_StudentLunch(errors, held); });
  for (int n = 1; SqlSucceeded(rc) && !held.empty() && n < attempts; ++n) {
    Sys_WaitTicks(ticksBetween);
    rc = SqlLockFree_StudentLunch(e, held);
  }
  return rc;
}

bool ReadStudentLunchRecords(std::vector<StudentLunchRecord>& records) {
  SqlErrorList e;
  std::unordered_map<std::uint32_t, StudentLunchRecord> stored;
  if (!SqlSucceededOrTold(SqlFetchAll_StudentLunch(e, stored), e, "Error reading student lunch record.")) return false;
  records.assign(MemoryList.size(), {});
  for (const auto& [stuRefNum, record] : stored)
    if (const int recordNumber = MemList_FindStudent(stuRefNum))
      records[static_cast<std::size_t>(recordNumber)] = record;
  return true;
}

bool WriteStudentLunchRecord(std::uint32_t stuRefNum, const StudentLunchRecord& record) {
  SqlErrorList e;
  return SqlSucceededOrTold(SqlSave_StudentLunch(e, stuRefNum, record), e, "Error writing student lunch record.");
}
