#pragma once
// Which courses of the open building teach which content standards in this school year.
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "platform/text.h"

namespace graduation {
using StandardNumber = FixedText<6>;
using CourseNumbers = std::vector<std::int16_t>;  // ascending

class CourseStandards {
 public:
  static constexpr int MostOfACourse = 30;

  static std::optional<CourseStandards> load();  // none: the user has been told
  std::span<const std::int16_t> coursesOf(const StandardNumber&) const;
  bool carries(int course, const StandardNumber&) const;
  int countOf(int course) const;

  // Writes what differs from coursesOf(), and keeps what other users have changed since. False: the user has been told.
  bool write(const StandardNumber&, const CourseNumbers&);

 private:
  std::map<StandardNumber, CourseNumbers> courses_;
};

bool EnsureStandardsCoursesTable();
std::optional<CourseStandards> LoadCourseStandardsForReport();  // also loads the courses, and ensures the table exists
}  // namespace graduation
