#pragma once
// Window: picks one more section for a schedule, from the courses offered to the student's grade.
#include <optional>

#include "scheduling/section_tally.h"

struct CourseSection {
  int course, section;
};
std::optional<CourseSection> AddOneCourseDialog(const StuSchedGradesRec&, int grade, const SectionTally&);
