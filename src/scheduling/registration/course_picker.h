#pragma once
// Window: which courses to take out of all schedules, or to put into those of a grade or of an advisor's students.
#include <optional>
#include <vector>

enum class PickCoursesTo { Drop, BulkLoad };  // BulkLoad: rebuild the teachers' popup before
struct CoursePickerOptions {
  std::vector<int> picked;  // ascending, at least one
  enum { ByGrade = 1, ByAdvisor } loadBy = ByGrade;
  int gradeItem = 8, advisorItem = 2;  // one above the grade, and the teacher's number
  bool operator==(const CoursePickerOptions&) const = default;
};
std::optional<CoursePickerOptions> CoursePickerDialog(PickCoursesTo);  // load the courses before. None: cancelled

void BulkLoadCoursesCommand();
void DropCoursesCommand();
