#include "scheduling/locked_schedules.h"

#include <algorithm>

#include "platform/progress.h"
#include "session/student_index.h"
#include "students/records/student_records.h"

namespace scheduling {
namespace {
constexpr int StudentsAtOnce = 250;
}

std::optional<StudentRun> LockedSchedules::read() {
  writing_.emplace();
  const bool isLocked =
      recordNumber_ == Everybody ? LockScheduleGrades_AllStudents() : LockScheduleGrades_Student(recordNumber_);
  return isLocked && RefreshMemoryList() ? StudentRun::load(Rows::Schedules) : std::nullopt;
}

int LockedSchedules::store(std::span<const StudentSlots> students) {
  const int count = static_cast<int>(students.size());
  SqlErrorList e;
  int written = 0;
  for (Progress progress("Saving schedules...", count > StudentsAtOnce ? count : 0); written < count;) {
    const int batch = std::min(StudentsAtOnce, count - written);
    if (!SqlSucceeded(SqlReplaceStudents_ScheduleGrades(e, students.subspan(written, batch)))) break;
    written += batch;
    progress.Set(written);
  }
  if (written < count) DisplaySqlError("Error writing Schedules and Grades record.", e);
  const bool isKept = written > 0 && keep();
  writing_.reset();
  return isKept ? written : 0;
}
}  // namespace scheduling
