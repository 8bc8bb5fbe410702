#pragma once
// W
// Options that many reports ask for.
#include <string_view>

#include "platform/dates.h"

// Days, both included: the range ends with the last second of its last day. False: cancelled, and both are as they
// were.
bool DateRangeDialog(std::string_view title, Seconds1904& start, Seconds1904& end);
