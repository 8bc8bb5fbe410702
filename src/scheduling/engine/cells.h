#pragma once
// A set of times. A cell is a group of periods, cycle days and parts of the year that no section tells apart. Two
// sections meet exactly when they share a cell.
#include <bit>
#include <cstdint>

namespace scheduling {
constexpr int MostCellWords = 15;  // 8 parts of the year, 10 periods and 12 days; most schools need two words

template <int Words>
struct Cells {
  std::uint64_t word[Words] = {};

  bool meets(const Cells& other) const {
    std::uint64_t shared = 0;
    for (int n = 0; n < Words; ++n) shared |= word[n] & other.word[n];
    return shared != 0;
  }
  void operator|=(const Cells& other) {
    for (int n = 0; n < Words; ++n) word[n] |= other.word[n];
  }
  int count() const {
    int cells = 0;
    for (const std::uint64_t bits : word) cells += std::popcount(bits);
    return cells;
  }
  template <int Fewer>
  Cells<Fewer> first() const {
    Cells<Fewer> cells;
    for (int n = 0; n < Fewer; ++n) cells.word[n] = word[n];
    return cells;
  }
  bool operator==(const Cells&) const = default;
};
}  // namespace scheduling
