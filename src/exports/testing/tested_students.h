#pragma once
// How testing companies know a student.
#include "reports/file_layout.h"
#include "session/session.h"
#include "sql/tables/Sql_Students.h"

namespace exports {
enum class IdKind { StudentID = 1, StateID, Blank };

inline std::string studentIdText(IdKind kind, const StudentSummaryRecord& student) {
  if (kind != IdKind::StateID) return kind == IdKind::Blank ? "" : num(student.StudentID);
  const bool alternate = StateSelector == Minnesota || StateSelector == SouthDakota;
  return (alternate ? student.MarssAlternateID : student.GeneralStateID).str();
}
}  // namespace exports
