#pragma once
// Window: a long list that opens further down than on its first row.
#include "platform/lists.h"

// It stands at the top and has the keyboard's mark; nothing gets selected. Who comes by keyboard is in the first cell
// that can be edited from this column on.
void List_StartAt(CellList&, int row, int column = 0);
