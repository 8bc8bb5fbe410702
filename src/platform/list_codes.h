#pragma once
// Window: a list of short codes in its first column, as grades are. They are typed in full: "9" is not "90", an "A"
// that is typed again is no "A+", and one that was meant for another list is no "A pleasure to have in class".
#include "platform/lists.h"

void List_TakeCodes(CellList&);
