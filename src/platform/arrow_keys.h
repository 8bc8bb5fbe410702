#pragma once
// Window: the arrow keys move through the cells of a grid while the user types their values in a field or list.
#include <optional>

#include "platform/basics.h"

struct CellStep {
  int down = 0, right = 0;
};
void ArrowKeys_Map(ItemId typedIn);
std::optional<CellStep> ArrowKeys_Step(ItemId hit);  // none: the hit was not an arrow
