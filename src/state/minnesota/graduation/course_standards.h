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

  // What differs from coursesOf() is written; what other desks have changed meanwhile stays. False: the user knows.
  bool write(const StandardNumber&, const CourseNumbers&);

 private:
  std::map<StandardNumber, CourseNumbers> courses_;
};

bool EnsureStandardsCoursesTable();
std::optional<CourseStandards> LoadCourseStandardsForReport();  // with the table, and the courses themselves
}  // namespace graduation
