#pragma once
// A school year that a user typed: "24" or "24-25".
#include <optional>
#include <string_view>

std::optional<int> SchoolYear_FromTyped(std::string_view);  // the year in which it begins, two digits; none: "24-13"
