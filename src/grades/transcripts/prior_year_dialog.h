#pragma once
// Window: from which earlier year definitions are taken over.
#include <optional>
#include <string_view>

// One of the `count` years before `year`. None: cancelled.
std::optional<int> PriorYearDialog(std::string_view title, int year, int count = 4);
