#pragma once
// Window: students who got no more courses, because a schedule has room for 60.
#include <string>
#include <vector>

#include "reports/result_list.h"
#include "students/student_values.h"

namespace scheduling {
inline std::string NameAndNumber(const StudentSummaryRecord& student) {  // "Baker, Jo  (102)"
  return Fmt("%s  (%d)", FormatStudentName_LastFirst(student).c_str(), student.StudentID);
}

inline void TellFullSchedules(const char* title, const std::vector<std::string>& students) {
  RunResultList({.title = title,
                 .text = "Not added, because these schedules are full (60 courses):",
                 .printedTitle = "  Students whose schedules have no room for the courses.",
                 .rows = students});
}
}  // namespace scheduling
