#pragma once
// Window: a list of all course numbers, used or not, of which the user picks any.
#include <algorithm>

#include "platform/list_start.h"
#include "scheduling/course_columns.h"

namespace scheduling {
inline void ShowAllCourses(RowList<int>& list) {  // it opens on the first course that has a name
  list.Show(BuildCourseSortIndex(CourseOrder::Number));
  const auto named = std::ranges::find_if(list.Rows(), [](int course) { return !CourseNameOf(course).empty(); });
  if (named != list.Rows().end()) List_StartAt(list, static_cast<int>(named - list.Rows().begin()));
}
}  // namespace scheduling
