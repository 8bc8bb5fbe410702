#pragma once
// The courses from which assignments were imported. The staff are the district's, but each building numbers its
// courses.
#include <map>
#include <string>
#include <vector>

#include "session/course_table.h"
#include "sql/tables/Sql_Staff.h"

class AssignmentCourses {  // the open building's courses have been loaded
 public:
  std::string nameOf(const StaffAssignmentRec&);  // empty: it was typed in, or the course is unknown

 private:
  std::map<int, std::vector<NewCoursesStruct>> others_;  // by the state's number of the school
};
