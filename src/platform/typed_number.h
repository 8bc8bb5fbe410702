#pragma once
// A number typed into a field or a cell. What can't be read is refused, never taken for another number.
#include <optional>
#include <string_view>

#include "platform/text.h"

// For a number typed right after the one already there: "25.0030", "555-0142555-0199".
inline constexpr char TwoNumbersText[] = "These are two numbers in one. Enter only the new one.";

// In units of the last decimal: "12.5" and 2 is 1250. Further decimals are rounded; a blank is 0. None: not a number.
std::optional<std::int64_t> Num_FromTyped(std::string_view, int decimals);
// The same within a range, which is in these units too. With 0 decimals, only a whole number is accepted.
std::optional<int> Num_FromTyped(std::string_view, IntRange, int decimals = 0);
