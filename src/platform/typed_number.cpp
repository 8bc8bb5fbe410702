#include "platform/typed_number.h"

#include <charconv>

namespace {
// The comma key is next to the period: 0,500 means half a credit, not 500.
bool mayBePoint(std::string_view typed, int decimals) {
  const std::size_t comma = typed.find(',');
  return comma != typed.npos && (decimals > 2 || typed.substr(0, comma).find_first_of("123456789") == typed.npos);
}
}  // namespace

std::optional<std::int64_t> Num_FromTyped(std::string_view text, int decimals) {
  const std::string typed = Str_Trim(text);
  if (typed.empty()) return 0;
  if (mayBePoint(typed, decimals)) return {};
  return Num_FromDecimal(typed, decimals, true);
}

std::optional<int> Num_FromTyped(std::string_view text, IntRange range, int decimals) {
  std::optional<std::int64_t> number = 0;
  if (decimals > 0) {
    number = Num_FromTyped(text, decimals);
  } else if (const std::string typed = Str_Trim(text); !typed.empty()) {
    const char *first = typed.data() + typed.starts_with('+'), *last = typed.data() + typed.size();
    const auto [end, error] = std::from_chars(first, last, *number);
    if (error != std::errc() || end != last) return {};
  }
  if (!number || *number < range.low || *number > range.high) return {};
  return static_cast<int>(*number);
}
