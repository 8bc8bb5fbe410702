#pragma once
// Window: a long list that opens further down than on its first row.
#include "platform/lists.h"

void List_StartAt(CellList&, int row);  // it stands at the top and has the keyboard's mark; nothing gets selected
