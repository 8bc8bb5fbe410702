#pragma once
// The average that decides whether a student reaches one level of the honor roll, by the rules of the district.
#include <functional>
#include <vector>

#include "session/terms.h"
#include "sql/tables/Sql_ScheduleGrades.h"

struct HonorRollQuery {
  TermType term;
  int level;  // from 0, the highest
  int gradeLevel;
  // If the district asks for them: the student's marks for responsibility in a course, 1 to 4 each.
  std::function<std::vector<int>(int course)> responsibility = {};
};
struct HonorRollGpa {
  double gpa = 0;           // also 0 if a rule keeps the student off the level
  bool incomplete = false;  // a grade has not been given yet
  double responsibility = 0;
};
HonorRollGpa ComputeHonorRollGPA(const StuSchedGradesRec&, const HonorRollQuery&);
