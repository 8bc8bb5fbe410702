#pragma once
// A number that somebody typed into a field or a cell. What can't be read is refused, never taken for another number.
#include <optional>
#include <string_view>

#include "platform/text.h"

// A blank is 0; further decimals are rounded, and a whole number has none. None: it is no number, or not in the range,
// which counts in units of the last decimal.
std::optional<int> Num_FromTyped(std::string_view, IntRange, int decimals = 0);
