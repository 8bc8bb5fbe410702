#pragma once
// The open building's courses, classes and teachers, as other programs get them. Load the tables first.
#include <vector>

#include "sql/tables/Sql_ScheduleGrades.h"

namespace exports {
struct SchoolClass {
  int course = 0, section = 0;
};

std::vector<int> namedCourses();                               // by number; a name has at least two characters
std::vector<SchoolClass> activeClasses();                      // their active sections, by term and period
std::vector<SchoolClass> classesOf(const StuSchedGradesRec&);  // as the schedule names them, active or not
std::vector<int> namedTeachers();                              // 1 to 99
int teacherOf(SchoolClass);                                    // 0: none
}  // namespace exports
