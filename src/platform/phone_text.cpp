#include "platform/phone_text.h"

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
