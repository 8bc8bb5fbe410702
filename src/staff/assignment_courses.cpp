#include "staff/assignment_courses.h"

#include <algorithm>

#include "session/session.h"
#include "session/student_index.h"
#include "sql/other_tables.h"

namespace {
int numberOf(const BuildingEntry& building) { return Num_FromText(building.SchoolNumberText); }

std::vector<NewCoursesStruct> coursesOfSchool(int school) {
  std::vector<NewCoursesStruct> courses(CourseCount);
  for (int index = 1; index < BuildingCount; ++index) {
    if (numberOf(BuildingTable[index]) != school) continue;
    const OtherTables there(CurrentSchoolYear, BuildingNumberAt(index));
    SqlErrorList ignored;  // a name that can't be read is left out
    SqlFetchNames_Courses(ignored, courses);
    break;
  }
  return courses;
}
}  // namespace

std::string AssignmentCourses::nameOf(const StaffAssignmentRec& row) {
  if (!IsCourseNumber(row.FromCourseNum)) return "";
  if (row.SchoolNumber == Num_FromText(StateSchoolNumberText)) return allCourses[row.FromCourseNum].CourseName.str();
  if (!others_.contains(row.SchoolNumber)) others_.emplace(row.SchoolNumber, coursesOfSchool(row.SchoolNumber));
  return others_.at(row.SchoolNumber)[row.FromCourseNum].CourseName.str();
}
