#pragma once
// When a student is in class: for each period and day of the cycle, the twelfths of the year as TermMask has them.
#include <array>
#include <cstdint>

#include "scheduling/schedule_rows.h"

namespace scheduling {
class Occupancy {
 public:
  explicit Occupancy(std::uint16_t taken = 0);  // twelfths that count as taken throughout
  void add(int course, int section);            // all periods of its block; an inactive section adds nothing
  bool fits(int course, int section) const;     // it meets at no time that is taken
  std::uint16_t at(int period, int day) const { return twelfths_[period][day]; }  // days from 0
  std::uint16_t freeDays(int period, TermType) const;  // on which some of the term is free: a bit for each

 private:
  std::array<std::array<std::uint16_t, 12>, PeriodLimit> twelfths_;
};
}  // namespace scheduling
