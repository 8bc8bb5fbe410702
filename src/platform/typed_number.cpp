#include "platform/typed_number.h"

#include <charconv>

std::optional<int> Num_FromTyped(std::string_view text, IntRange range, int decimals) {
  const std::string typed = Str_Trim(text);
  std::optional<std::int64_t> number = 0;
  if (decimals > 0 && !typed.empty()) {
    number = Num_FromDecimal(typed, decimals, true);
  } else if (!typed.empty()) {
    const char *first = typed.data() + typed.starts_with('+'), *last = typed.data() + typed.size();
    const auto [end, error] = std::from_chars(first, last, *number);
    if (error != std::errc() || end != last) return {};
  }
  if (!number || *number < range.low || *number > range.high) return {};
  return static_cast<int>(*number);
}
