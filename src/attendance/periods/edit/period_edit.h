#pragma once
// One student's periods of a day while they are edited: all alike, or each with a mark of its own.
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
  std::optional<Entry> at(int period) const;  // none: the other mode is in force
  void choose(int period, Mark);
  void setReason(int period, int reason);  // also of the later periods whose reason is 0
  bool operator==(const PeriodEdit&) const = default;

 private:
  PeriodAttendanceRow stored_;  // also of periods that are not shown, which stay
  bool allDay_;
  std::array<Entry, SlotCount> entries_;
};
}  // namespace periods
