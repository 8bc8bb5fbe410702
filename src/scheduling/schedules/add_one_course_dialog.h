#pragma once
// Window: one more section for a schedule, among those of the courses that the student's grade is offered.
#include <optional>

#include "scheduling/section_tally.h"

struct CourseSection {
  int course, section;
};
std::optional<CourseSection> AddOneCourseDialog(const StuSchedGradesRec&, int grade, const SectionTally&);
