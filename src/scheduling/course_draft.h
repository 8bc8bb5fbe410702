#pragma once
// Window: the course table while a window changes it.
#include "session/course_table.h"
#include "session/draft.h"

namespace scheduling {
using CourseDraft = Draft<std::vector<NewCoursesStruct>>;
// What is read or written is also in allCourses. Two users' changes are merged course by course.
// `withThem` writes what belongs to the changes, in the same transaction.
CourseDraft::Kind CourseTable(std::function<bool()> withThem = [] { return true; });
}  // namespace scheduling
