#pragma once
// Window: a drawn item that shows a part of something larger, with two scroll bars beside it. They follow its size and
// the wheel by themselves, and redraw it. A character that is typed there is a hit of the item, and comes once more for
// the field that opens meanwhile.
#include "platform/basics.h"

void Surface_Connect(ItemId item, ItemId across, ItemId down);
void Surface_SetSize(ItemId, Point whole);     // in pixels; also when it changes
Rect Surface_Visible(ItemId);                  // the part that is shown; its left top corner is the item's
void Surface_Show(ItemId, const Rect& place);  // scrolls no further than needed
void Surface_Focus(ItemId);                    // from now on the keys go there
