#pragma once
// Window: asks as of which school day a file for the state, or for another program, is made.
#include <optional>

#include "platform/dates.h"

// 1 to 255; none: canceled, or the user knows why not. `meant`: the date whose day is proposed; 0: today's.
std::optional<int> PromptDayNumber(Seconds1904 meant = 0);
