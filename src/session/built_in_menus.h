#pragma once
// Window: popup choice lists whose contents never change.
#include "platform/popups.h"

void BuildPopupMenus();  // all of them, when the program starts

// Appends the items of the list with this id, if it has any. The course titles of subject area n are list 10000 + n.
void Menu_AddBuiltInItems(int menuId, Menu&);
