#pragma once
// The courses from which assignments were imported. The staff belongs to the district, but each building numbers its
// own courses.
#include <map>
#include <string>
#include <vector>

#include "session/course_table.h"
#include "sql/tables/Sql_Staff.h"

class AssignmentCourses {  // load the open building's courses first
 public:
  std::string nameOf(const StaffAssignmentRec&);  // empty: it was typed in, or the course is unknown

 private:
  std::map<int, std::vector<NewCoursesStruct>> others_;  // by the state's school number
};
