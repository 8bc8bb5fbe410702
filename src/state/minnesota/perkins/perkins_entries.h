#pragma once
// For Carl Perkins: each grade that a student of grades 8 to 12 has earned in a career or technical course.
#include <optional>
#include <vector>

#include "reports/file_layout.h"
#include "students/runs/student_run.h"

namespace perkins {
struct Entry : RunStudent {
  int course, programCode, courseCode;
  int minutes;  // of instruction, for this grade
  int grade;
  bool isCredit;
  bool hasAssessment, passedAssessment;  // the technical skills assessment
};

// Also reads the courses, their codes, the grade values and the school data. None: the user has been told.
std::optional<std::vector<Entry>> loadEntries(const std::vector<RunStudent>& withSchedules);

FileWriter perkinsFile(const std::vector<Entry>&);  // needs the students' general data
}  // namespace perkins
