#pragma once
// For lists of the teachers or the rooms, whose rows are their numbers.
#include <array>
#include <numeric>

#include "platform/columns.h"
#include "platform/text.h"

namespace staff {
constexpr int Slots = 100;

inline std::vector<int> AllSlots(int count = Slots) {
  std::vector<int> numbers(count);
  std::iota(numbers.begin(), numbers.end(), 0);
  return numbers;
}

inline std::vector<ListColumn<int>> NumberedNameColumns(const std::array<FixedText<16>, Slots>& names) {
  return {{"#", 3, Align::Right, [](int number) { return std::to_string(number); }},
          {"Name", 0, Align::Left, [&names](int number) {
             return number == 0 && names[0].empty() ? "(none)" : names[number].str();  // number 0 is nobody
           }}};
}
}  // namespace staff
