#include "platform/phone_text.h"

#include <algorithm>

#include "platform/text.h"

std::string Phone_Text(std::string_view typed) {
  constexpr std::string_view figures = "0123456789", signs = " ()-/.";
  std::string digits;
  const auto isBetweenParts = [](std::size_t n) { return n == 0 || n == 3 || n == 6 || n == 10; };
  for (const char c : typed)
    if (figures.find(c) != std::string_view::npos)
      digits += c;
    else if (signs.find(c) == std::string_view::npos || !isBetweenParts(digits.size()))
      return std::string(typed);
  if (digits.size() != 10 || digits.front() == '0') return std::string(typed);
  return digits.substr(0, 3) + "-" + digits.substr(3, 3) + "-" + digits.substr(6);
}

bool Phone_IsJoined(std::string_view before, std::string_view typed) {
  constexpr int shortest = 7;  // digits of a number without its area code
  const auto digits = [](std::string_view text) {
    return std::ranges::count_if(text, [](char c) { return c >= '0' && c <= '9'; });
  };
  if (digits(before) < shortest || digits(typed) < digits(before) + shortest) return false;
  const auto same = std::ranges::mismatch(before, typed);
  const std::string_view rest(same.in1, before.end());
  const std::string_view added = typed.substr(before.size() - rest.size(), typed.size() - before.size());
  if (added.find_first_not_of("0123456789-") != std::string_view::npos) return false;  // "555-0142/555-0199" is meant
  return typed.ends_with(rest);
}
