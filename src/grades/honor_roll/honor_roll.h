#pragma once
// Who is on which level of the open building's honor roll for one grading period. The levels stand in District.ini.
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
  std::vector<Level> levels;  // the highest first

  std::vector<std::string> levelNamesOf(int recordNumber) const;  // in most districts one at the most
};

enum class HonorRollOf { Qualified, AllStudents };  // all: whatever their averages, but not with a missing grade

// The run has Rows::General and Rows::Schedules; the course table and the grade values are loaded. None: the user has
// been told why.
std::optional<HonorRollTable> BuildHonorRollTable(const StudentRun&, TermType, HonorRollOf = HonorRollOf::Qualified);
