#pragma once
// Window: a drawn item that shows part of something larger, with two scroll bars next to it. They follow its size and
// the wheel, and redraw it, by themselves. A character typed there is a hit of the item, and comes again for the field
// that the hit opens.
#include "platform/basics.h"

void Surface_Connect(ItemId item, ItemId across, ItemId down);
void Surface_SetSize(ItemId, Point whole);     // in pixels; call again when it changes
Rect Surface_Visible(ItemId);                  // the part that is shown; its top left corner is the item's
void Surface_Show(ItemId, const Rect& place);  // scrolls no further than needed
void Surface_Focus(ItemId);                    // from now on the keys go there
