#pragma once
// How testing companies know a student.
#include "reports/file_layout.h"
#include "students/state_values.h"

namespace exports {
enum class IdKind { StudentID = 1, StateID, Blank };

inline std::string studentIdText(IdKind kind, const StudentSummaryRecord& student) {
  if (kind != IdKind::StateID) return kind == IdKind::Blank ? "" : num(student.StudentID);
  return StateIdText(student);
}
}  // namespace exports
