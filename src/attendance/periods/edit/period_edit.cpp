#include "attendance/periods/edit/period_edit.h"

#include <algorithm>

#include "session/admin_info.h"

namespace periods {
PeriodEdit::PeriodEdit(const PeriodAttendanceRow& row) : stored_(row) {
  for (int period = 0; period <= LastPeriodNumber; ++period)
    if (const Mark mark = markOf(row.Attend[period]); mark != Pres) entries_[period] = {mark, row.Reason[period]};
  allDay_ = std::count(entries_.begin(), entries_.begin() + LastPeriodNumber + 1, entries_[0]) > LastPeriodNumber;
}

PeriodAttendanceRow PeriodEdit::row() const {
  PeriodAttendanceRow row = stored_;
  for (int period = 0; period <= LastPeriodNumber; ++period) {
    row.Attend[period] = attendByteOf(entries_[period].mark);
    row.Reason[period] = static_cast<std::uint8_t>(entries_[period].reason);
  }
  return row;
}

std::optional<PeriodEdit::Entry> PeriodEdit::at(int period) const {
  if (allDay_ != (period == AllDay)) return {};
  return entries_[std::max(period, 0)];
}

void PeriodEdit::choose(int period, Mark mark) {
  if (period == AllDay) {
    entries_.fill({mark, allDay_ && mark != Pres ? entries_[0].reason : 0});
  } else {
    Entry& entry = entries_[period];
    if (entry.mark == Pres && period > 0) entry.reason = entries_[period - 1].reason;
    entry = {mark, mark == Pres ? 0 : entry.reason};
  }
  allDay_ = period == AllDay;
}

void PeriodEdit::setReason(int period, int reason) {
  if (period == AllDay) return entries_.fill({entries_[0].mark, reason});
  entries_[period].reason = reason;
  for (Entry& later : std::span(entries_).subspan(period + 1))
    if (later.mark != Pres && later.reason == 0) later.reason = reason;
}
}  // namespace periods
