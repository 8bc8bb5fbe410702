#pragma once
// How testing companies identify a student, and the time of a test.
#include <algorithm>

#include "reports/file_layout.h"
#include "session/session.h"
#include "students/state_values.h"

namespace exports {
enum class IdKind { StudentID = 1, StateID, Blank };

inline std::string studentIdText(IdKind kind, const StudentSummaryRecord& student) {
  if (kind != IdKind::StateID) return kind == IdKind::Blank ? "" : num(student.StudentID);
  return StateIdText(student);
}

inline std::string testingTermText(int term) {  // 1: "Fall 2017", 2: "Winter 2018"
  constexpr const char* seasons[] = {"Fall", "Winter", "Spring", "Summer"};
  const int season = std::clamp(term, 1, 4) - 1;
  return Fmt("%s %04d", seasons[season], CurrentSchoolYear + (season > 0));
}
}  // namespace exports
