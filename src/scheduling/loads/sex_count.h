#pragma once
// Counts students by sex. Students who are not marked as male count as female.
#include <string>

#include "sql/tables/Sql_Students.h"

namespace scheduling {
struct SexCount {
  int male = 0, female = 0;

  int both() const { return male + female; }
  void add(const StudentSummaryRecord& student, int amount = 1) { (student.Gender == 'M' ? male : female) += amount; }
};

inline std::string countOrDot(int count) { return count ? std::to_string(count) : "."; }
}  // namespace scheduling
