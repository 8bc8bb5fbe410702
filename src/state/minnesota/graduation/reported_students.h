#pragma once
// The students that reports and files of the graduation standards go through.
#include <functional>
#include <vector>

#include "session/student_index.h"

namespace graduation {
using Student = const StudentSummaryRecord&;
using Students = std::vector<const StudentSummaryRecord*>;  // in MemoryList

// Those of the open building, without adults.
Students StudentsWhere(const std::function<bool(Student)>& wanted, bool (*order)(int, int) = CompareStudents_Name);
Students StudentsAt(const std::vector<int>& recordNumbers);

inline bool IsReported(Student student) { return !student.IsLeftOutOfStateReports; }  // to the state
}  // namespace graduation
