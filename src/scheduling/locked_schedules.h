#pragma once
// Schedules while a command rewrites them: read, store. Whatever fails, the user has been told.
#include <optional>
#include <span>

#include "sql/tables/Sql_ScheduleChanges.h"
#include "students/runs/student_run.h"

namespace scheduling {
class LockedSchedules {
 public:
  static constexpr int Everybody = 0;
  explicit LockedSchedules(int recordNumber = Everybody) : recordNumber_(recordNumber) {}

  // Locks them, and reads all students' schedules, also of those whom other desks have entered meanwhile.
  std::optional<StudentRun> read();
  // Ends the lock. Answers how many of them, from the first on, are stored; the others are as they were.
  int store(std::span<const StudentSlots>);
  bool keep() { return writing_->keep(); }  // what others have written meanwhile, and ends the lock

 private:
  int recordNumber_;
  std::optional<AllOrNothing> writing_;
};
}  // namespace scheduling
