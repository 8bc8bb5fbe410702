#pragma once
// One student's periods of a day while they are edited: all the same, or each with its own mark.
#include "attendance/periods/period_day.h"

namespace periods {
constexpr int AllDay = -1;  // in place of a period

class PeriodEdit {
 public:
  struct Entry {
    Mark mark = Pres;
    int reason = 0;  // 0 while present
    bool operator==(const Entry&) const = default;
  };

  explicit PeriodEdit(const PeriodAttendanceRow& = {});
  PeriodAttendanceRow row() const;

  bool allDay() const { return allDay_; }
  std::optional<Entry> at(int period) const;  // none: the other mode is in use
  void choose(int period, Mark);
  void setReason(int period, int reason);  // also for later periods whose reason is 0
  bool operator==(const PeriodEdit&) const = default;

 private:
  PeriodAttendanceRow stored_;  // also periods that are not shown, which don't change
  bool allDay_;
  std::array<Entry, SlotCount> entries_;
};
}  // namespace periods
