#include "grades/transcripts/course_groups.h"

#include <algorithm>

bool IsCourseAssigned(const CourseGroups& groups, CourseOfYear course) {
  return std::ranges::any_of(groups,
                             [&](const CourseGroup& group) { return std::ranges::count(group.courses, course); });
}

bool CourseMatches(const TranscriptTables& tables, CourseOfYear of, int yearsLater) {
  const TranscriptCourse *then = tables.course(of.year, of.course),
                         *later = tables.course(of.year + yearsLater, of.course);
  return then && later && then->CourseName == later->CourseName;
}
