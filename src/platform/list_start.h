#pragma once
// Window: a long list that opens further down than on its first row.
#include "platform/lists.h"

// Puts the row at the top, with the keyboard focus but not selected. Entering the list by keyboard selects the first
// cell from this column on that can be edited.
void List_StartAt(CellList&, int row, int column = 0);
