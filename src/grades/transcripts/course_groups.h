#pragma once
// Groups of transcript courses with a requirement: credits for graduation, or one course from each group as a
// prerequisite.
#include <compare>
#include <vector>

#include "grades/transcripts/transcript_tables.h"

struct CourseOfYear {
  int course = 0, year = 0;
  auto operator<=>(const CourseOfYear&) const = default;
};
struct CourseGroup {
  std::vector<CourseOfYear> courses;
  int credits = 0;  // in thousandths; prerequisites have none
  bool operator==(const CourseGroup&) const = default;
};
using CourseGroups = std::vector<CourseGroup>;

bool IsCourseAssigned(const CourseGroups&, CourseOfYear);
// True: that many years later, a course has the same number and name.
bool CourseMatches(const TranscriptTables&, CourseOfYear, int yearsLater);
