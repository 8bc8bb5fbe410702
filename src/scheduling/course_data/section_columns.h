#pragma once
// Window: the columns of the sections in Edit Course Data. A row is a section's number.
#include <optional>

#include "platform/edit_list.h"
#include "scheduling/section_tally.h"

namespace scheduling {
enum class CourseTab { Sections = 1, Constraints, StateSection, Teachers, StateCourse };

struct ShownCourse {
  int number = 0;
  NewCoursesStruct now;
  std::optional<SectionTally> tally;
};

// They show and change the course, and are valid until its term type changes. Their popups are filled here.
std::vector<EditColumn<int>> SectionColumns(CourseTab, ShownCourse&);
}  // namespace scheduling
