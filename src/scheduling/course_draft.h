#pragma once
// Window: the course table while a window changes it.
#include "session/course_table.h"
#include "session/draft.h"

namespace scheduling {
using CourseDraft = Draft<std::vector<NewCoursesStruct>>;
// What is read or written is in allCourses, too. Of two desks' changes a course is joined whole.
// `withThem` writes what belongs to the changes, and is stored with them.
CourseDraft::Kind CourseTable(std::function<bool()> withThem = [] { return true; });
}  // namespace scheduling
