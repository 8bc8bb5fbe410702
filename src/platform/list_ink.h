#pragma once
// Window: cells of a list that stand out. Their text has to tell it too, for those who don't see colours.
#include "platform/lists.h"

struct Ink {
  std::optional<Color> color = {};  // none: the list's own
  bool italic = false;
};
void List_SetInk(CellList&, std::function<Ink(ListCell)>);  // for lists of declared columns
