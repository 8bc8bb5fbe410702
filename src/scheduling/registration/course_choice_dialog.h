#pragma once
// Window: which courses a report covers: a range of numbers, or single courses.
#include <optional>
#include <string_view>
#include <vector>

// Their numbers, ascending; no courses where the range runs backwards or none was added. None: cancelled.
std::optional<std::vector<int>> CourseChoiceDialog(std::string_view title);
