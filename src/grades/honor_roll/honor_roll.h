#pragma once
// Who is on which level of the open building's honor roll for one grading period. District.ini defines the levels.
#include <optional>
#include <string>
#include <vector>

#include "session/terms.h"

class StudentRun;

struct HonorRollTable {
  struct Entry {
    int recordNumber;
    double gpa, responsibility;
  };
  struct Level {
    std::string name;
    std::vector<Entry> students;  // by grade, then by name
  };
  std::vector<Level> levels;  // highest first

  std::vector<std::string> levelNamesOf(int recordNumber) const;  // at most one in most districts
};

enum class HonorRollOf { Qualified, AllStudents };  // AllStudents: any average, but no missing grade

// The run needs Rows::General and Rows::Schedules. Load the course table and the grade values first. None: the user has
// been told why.
std::optional<HonorRollTable> BuildHonorRollTable(const StudentRun&, TermType, HonorRollOf = HonorRollOf::Qualified);
