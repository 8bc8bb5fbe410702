#pragma once
// The courses, classes and teachers of the open building that other programs learn of. Load the tables before.
#include <vector>

#include "sql/tables/Sql_ScheduleGrades.h"

namespace exports {
struct SchoolClass {
  int course = 0, section = 0;
};

std::vector<int> namedCourses();                               // by number; a name has two characters at least
std::vector<SchoolClass> activeClasses();                      // their active sections, by term and period
std::vector<SchoolClass> classesOf(const StuSchedGradesRec&);  // as the schedule names them, active or not
std::vector<int> namedTeachers();                              // 1 to 99
int teacherOf(SchoolClass);                                    // 0: none
}  // namespace exports
