#pragma once
// Window: which courses a report covers: a range of numbers, or single courses.
#include <optional>
#include <string_view>
#include <vector>

// Their numbers, ascending; a range may be typed backward. None: canceled.
std::optional<std::vector<int>> CourseChoiceDialog(std::string_view title);
