#pragma once
// Window: the fields of a course in Edit Course Data.
#include "platform/fields.h"
#include "sql/tables/Sql_Courses.h"

namespace scheduling {
constexpr ItemId CourseNameItem = 1101;
std::vector<Field<NewCoursesStruct>> CourseFields();  // the open state's fields; the others are hidden
}  // namespace scheduling
