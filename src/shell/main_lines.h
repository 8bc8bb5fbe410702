#pragma once
// W
#include <string_view>

#include "platform/basics.h"

void DrawMainLines(const Rect&, std::string_view day, bool start);  // day: today's school day; start: no module is open
