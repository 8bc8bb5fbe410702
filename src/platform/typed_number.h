#pragma once
// A number that somebody typed into a field or a cell. What can't be read is refused, and so is what can't be kept as
// it was typed: neither is ever taken for another number.
#include <optional>
#include <string>
#include <string_view>

#include "platform/text.h"

// In units of the last decimal: "12.5" and 2 is 1250. A blank is 0. None: it is no number, or has further decimals.
std::optional<std::int64_t> Num_FromTyped(std::string_view, int decimals);
// The same in a range, which counts in these units too. A whole number has no decimals at all.
std::optional<int> Num_FromTyped(std::string_view, IntRange, int decimals = 0);
// What the user is told: `otherwise`, unless it is only the number of decimals that is wrong.
std::string Num_TypedRefusal(std::string_view typed, int decimals, std::string otherwise);
