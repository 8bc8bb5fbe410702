#pragma once
// Locks schedules while a command rewrites them: read, then store. The user is told of any failure.
#include <optional>
#include <span>

#include "sql/tables/Sql_ScheduleChanges.h"
#include "students/runs/student_run.h"

namespace scheduling {
class LockedSchedules {
 public:
  static constexpr int Everybody = 0;
  explicit LockedSchedules(int recordNumber = Everybody) : recordNumber_(recordNumber) {}

  // Locks them, and reads the schedules of all students, including those whom other users have just added.
  std::optional<StudentRun> read();
  // Ends the lock. Returns how many of them, from the first on, are stored; the others are as they were.
  int store(std::span<const StudentSlots>);
  bool keep() { return writing_->keep(); }  // keeps what other functions wrote under the lock, and ends it

 private:
  int recordNumber_;
  std::optional<AllOrNothing> writing_;
};
}  // namespace scheduling
