#pragma once
// Finds other numbers for courses whose numbers are reused, so that grades that stay on transcripts keep their course.
#include <map>
#include <vector>

#include "grades/transcripts/up_to_date/compared_year.h"

namespace transcripts {
class FormerCourses {
 public:
  FormerCourses(const TranscriptTables&, const ComparedYear&);  // both must outlive it

  int numberOf(int course);
  const std::map<int, int>& numbers() const { return numbers_; }  // the new ones, by reused number
  const std::vector<TranscriptCourse>& made() const { return made_; }

 private:
  int find(TranscriptCourse);

  const TranscriptTables& tables_;
  const CourseNumbers& reused_;
  std::map<int, int> numbers_;
  std::vector<TranscriptCourse> made_;
};
}  // namespace transcripts
