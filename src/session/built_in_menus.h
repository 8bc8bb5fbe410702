#pragma once
// W
// Popup choice lists whose contents never change: how transcript courses are classified.
#include "platform/popups.h"

// Appends the items of the list with this id, if it has any. The course titles of subject area n are list 10000 + n.
void Menu_AddBuiltInItems(int menuId, Menu&);
