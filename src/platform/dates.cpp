#include "platform/dates.h"

#include <chrono>
#include <limits>

namespace {
using namespace std::chrono;
constexpr sys_days start = year{1904} / January / 1;
}  // namespace

DateTimeFields Date_SecondsToRecord(Seconds1904 t) {
  const sys_days day = start + days(t / 86400);
  const year_month_day date(day);
  const auto time = static_cast<int>(t % 86400);
  const auto s = [](auto n) { return static_cast<std::int16_t>(n); };
  return {s(int(date.year())), s(unsigned(date.month())), s(unsigned(date.day())),
          s(time / 3600), s(time / 60 % 60), s(time % 60), s(weekday(day).c_encoding() + 1)};
}

Seconds1904 Date_RecordToSeconds(const DateTimeFields& f) {
  const int months = f.year * 12 + f.month - 1;
  if (months < 0) return 0;
  const sys_days day = sys_days(year{months / 12} / month(months % 12 + 1) / 1) + days(f.day - 1);
  const std::int64_t t = (day - start).count() * std::int64_t{86400} + f.hour * 3600 + f.minute * 60 + f.second;
  return t < 0 || t > std::numeric_limits<Seconds1904>::max() ? 0 : static_cast<Seconds1904>(t);
}
