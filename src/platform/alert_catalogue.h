#pragma once
// The questions and notices that the program shows by name.
#include <span>
#include <string>
#include <string_view>

#include "platform/alerts.h"

struct AlertButton {
  Answer answer;
  const char* text;     // null: it has no button, only Escape gives it
  bool first = false;   // the default button
  bool escape = false;  // what Escape and the close box mean: the answer that does no harm
};
struct AlertText {
  std::span<const AlertButton> buttons;
  const char* text;        // ^0, ^1, ^2: the parameters
  bool isRoutine = false;  // comes with each entry, and its default does no harm: Return presses it right away
};
const AlertText* Alert_Find(Alert);  // null: no such alert
std::string Alert_Compose(std::string_view text, std::span<const std::string_view> params);
