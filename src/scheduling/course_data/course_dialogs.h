#pragma once
// Window: the dialogs that Edit Course Data opens. False: canceled, and the course is unchanged.
#include "sql/tables/Sql_Courses.h"

bool GradingSchemeDialog(NewCoursesStruct&);  // the course must have a term type
bool EditCourseDescriptionDialog(int number, NewCoursesStruct&);
