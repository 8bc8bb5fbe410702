#pragma once
// Window: what Edit Course Data asks in dialogs of their own. False: cancelled, and the course is as it was.
#include "sql/tables/Sql_Courses.h"

bool GradingSchemeDialog(NewCoursesStruct&);  // of a course that has a term type
bool EditCourseDescriptionDialog(int number, NewCoursesStruct&);
