#pragma once
// Window: the school day as of which a file for the state, or for another program, is made.
#include <optional>

std::optional<int> PromptDayNumber();  // 1 to 255; none: cancelled, or the user knows why not
