#pragma once
// The first and the last second of the day that a moment is in.
#include "platform/dates.h"

constexpr Seconds1904 SecondsPerDay = 24 * 60 * 60;
constexpr Seconds1904 Day_Start(Seconds1904 moment) { return moment - moment % SecondsPerDay; }
constexpr Seconds1904 Day_End(Seconds1904 moment) { return Day_Start(moment) + (SecondsPerDay - 1); }
