#pragma once
// Dates and times as records and columns keep them: seconds since 1 January 1904, local time.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

using Seconds1904 = std::uint32_t;  // 0: no date

struct DateTimeFields {
  std::int16_t year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
  std::int16_t weekday = 0;  // 1: Sunday
};
DateTimeFields Date_SecondsToRecord(Seconds1904);
Seconds1904 Date_RecordToSeconds(const DateTimeFields&);  // carries over: 2/30 is 3/2; before 1904 or after 2040: 0
