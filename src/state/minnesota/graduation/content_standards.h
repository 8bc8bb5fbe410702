#pragma once
// Minnesota's content standards. A number has two digits each for the learning area, the level and the standard.
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace graduation {
struct ContentStandard {
  const char *number, *title;
};
extern const std::span<const ContentStandard> ContentStandardCatalog;  // by level, high school first

std::optional<int> FindContentStandardIndex(std::string_view number);
std::string LookupContentStandardTitle(std::string_view number);  // empty: no such standard

constexpr int LearningAreas = 10, LearningAreaMenu = 14600;  // areas are numbered from 1
int LearningAreaOf(std::string_view number);
std::string LearningAreaName(int area);

constexpr int HighLevel = 1, LevelMenu = 15000;  // 2 middle, 3 intermediate, 4 primary
bool IsStandardOfLevel(std::string_view number, int level);
std::string LevelName(int level);
}  // namespace graduation
