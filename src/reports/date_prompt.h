#pragma once
// Window: asks for one date.
#include <optional>
#include <string>

#include "platform/dates.h"

struct DatePrompt {
  std::string title, text;
  DateRule rule;                             // a blank is never accepted
  std::string refused = {}, otherYear = {};  // what the user is told about such a date; empty: a beep
};
std::optional<Seconds1904> PromptDate(const DatePrompt&, Seconds1904 preset);  // at midnight; none: canceled
