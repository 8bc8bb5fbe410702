#pragma once
// Window: asks which earlier year to copy definitions from.
#include <optional>
#include <string_view>

// One of the `count` years before `year`. None: canceled.
std::optional<int> PriorYearDialog(std::string_view title, int year, int count = 4);
