#pragma once
// Window: list cells that stand out. Their text must say why too, for people who don't see colors.
#include "platform/lists.h"

struct Ink {
  std::optional<Color> color = {};  // none: the list's own
  bool italic = false;
};
void List_SetInk(CellList&, std::function<Ink(ListCell)>);  // for lists of declared columns
