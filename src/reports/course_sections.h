#pragma once
// Course sections that a user has chosen, for a list or an export.
#include <compare>
#include <vector>

struct ListSection {
  int course = 0, section = 0;
  auto operator<=>(const ListSection&) const = default;
};

struct CourseSectionSelection {
  int termFilter = 1;                   // 1: all; else a TermType
  int teacherFilter = 1;                // 1: all; else the teacher's number and one
  std::vector<ListSection> sections{};  // in the order in which they were chosen
  bool operator==(const CourseSectionSelection&) const = default;
};
