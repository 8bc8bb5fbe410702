#include "scheduling/occupancy.h"

#include <algorithm>

#include "session/admin_info.h"

namespace scheduling {
Occupancy::Occupancy(std::uint16_t taken) {
  for (auto& days : twelfths_) days.fill(taken);
}

void Occupancy::add(int course, int section) {
  const auto term = GetSectionTerm(course, section), first = GetSectionPeriod(course, section);
  if (!term || !first) return;
  const int end = std::min(*first + allCourses[course].BlockLength + 1, PeriodLimit);
  const std::uint16_t days = GetSectionDaysMet(course, section), twelfths = TermMask(*term);
  for (int period = *first; period < end; ++period)
    for (int day = 0; day < CycleDayCount; ++day)
      if (days >> day & 1) twelfths_[period][day] |= twelfths;
}

std::uint16_t Occupancy::freeDays(int period, TermType term) const {
  std::uint16_t days = 0;
  const std::uint16_t twelfths = TermMask(term);
  for (int day = 0; day < CycleDayCount; ++day)
    if ((at(period, day) & twelfths) != twelfths) days |= 1 << day;
  return days;
}

bool Occupancy::fits(int course, int section) const {
  Occupancy wanted;
  wanted.add(course, section);
  for (int period = 0; period < PeriodLimit; ++period)
    for (int day = 0; day < CycleDayCount; ++day)
      if (at(period, day) & wanted.at(period, day)) return false;
  return true;
}
}  // namespace scheduling
