#pragma once
// Stops the clock while it lives. Waiting takes no time and moves the clock forward.
#include <utility>

#include "platform/dates.h"

class FixedClock : public Clock {
 public:
  explicit FixedClock(const DateTimeFields& now)
      : now_(Date_RecordToSeconds(now)), before_(std::exchange(clock_, this)) {}
  ~FixedClock() override { clock_ = before_; }
  FixedClock(const FixedClock&) = delete;
  FixedClock& operator=(const FixedClock&) = delete;

  Seconds1904 Now() const override { return now_ + static_cast<Seconds1904>(passed_ / 1000); }
  std::int64_t Milliseconds() const override { return passed_; }
  void Wait(int milliseconds) override { passed_ += milliseconds; }

 private:
  Seconds1904 now_;
  std::int64_t passed_ = 0;
  Clock* before_;
};
