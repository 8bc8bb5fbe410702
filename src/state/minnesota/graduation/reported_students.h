#pragma once
// The students in reports and files of the graduation standards.
#include <functional>
#include <vector>

#include "session/student_index.h"

namespace graduation {
using Student = const StudentSummaryRecord&;
using Students = std::vector<const StudentSummaryRecord*>;  // in MemoryList

// Students of the open building, except adults.
Students StudentsWhere(const std::function<bool(Student)>& wanted, bool (*order)(int, int) = CompareStudents_Name);
Students StudentsAt(const std::vector<int>& recordNumbers);

inline bool IsReported(Student student) { return !student.IsLeftOutOfStateReports; }  // to the state
}  // namespace graduation
