#pragma once
// Window: the first columns of a list that has a row for every school day. Its rows are the days, from 0.
#include <numeric>

#include "platform/columns.h"
#include "session/school_calendar.h"

namespace attendance {
inline std::vector<int> allDayIndexes() {
  std::vector<int> days(SchoolDayCount);
  std::iota(days.begin(), days.end(), 0);
  return days;
}

inline ListColumn<int> dayNumberColumn(std::string title) {
  return {std::move(title), 5, Align::Right, [](int day) { return std::to_string(day + 1); }};
}

enum class Undated { Blank, AsInReports };

// The calendar must outlive the columns.
inline std::vector<ListColumn<int>> dayColumns(std::string title, const SchoolCalendar& calendar, Undated undated) {
  const auto date = [&calendar, undated](int day) {
    constexpr int weekdayLetters = 3;
    return calendar.date(day + 1) || undated == Undated::AsInReports ? calendar.text(day + 1, weekdayLetters) : "";
  };
  return {dayNumberColumn(std::move(title)), {"Date", 13, Align::Right, date}};
}
}  // namespace attendance
