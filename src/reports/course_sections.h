#pragma once
// Course sections that a user has chosen, for a list or an export.
#include <compare>
#include <vector>

struct ListSection {
  int course = 0, section = 0;
  auto operator<=>(const ListSection&) const = default;
};

struct CourseSectionSelection {
  int termFilter = 1;                   // 1: all; otherwise a TermType
  int teacherFilter = 1;                // 1: all; otherwise the teacher's number plus 1
  std::vector<ListSection> sections{};  // in the order chosen
  bool operator==(const CourseSectionSelection&) const = default;
};
