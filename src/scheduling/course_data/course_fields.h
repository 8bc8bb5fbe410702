#pragma once
// Window: the fields of a course in Edit Course Data.
#include "platform/fields.h"
#include "sql/tables/Sql_Courses.h"

namespace scheduling {
constexpr ItemId CourseNameItem = 1101;
std::vector<Field<NewCoursesStruct>> CourseFields();  // those of the open state; it hides the others
}  // namespace scheduling
