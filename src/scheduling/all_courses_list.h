#pragma once
// Window: a list of all course numbers, used or not, from which the user picks any.
#include <algorithm>

#include "platform/list_start.h"
#include "scheduling/course_columns.h"

namespace scheduling {
inline int RowOfFirstNamed(const std::vector<int>& courses) {  // 0: none has a name
  const auto named = std::ranges::find_if(courses, [](int course) { return !CourseNameOf(course).empty(); });
  return named == courses.end() ? 0 : static_cast<int>(named - courses.begin());
}
inline void ShowAllCourses(RowList<int>& list) {  // it opens on the first course that has a name
  list.Show(BuildCourseSortIndex(CourseOrder::Number));
  List_StartAt(list, RowOfFirstNamed(list.Rows()));
}
}  // namespace scheduling
