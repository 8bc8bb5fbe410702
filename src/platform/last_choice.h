#pragma once
// Window: how the user chose last in the window that is in front: `unless` at first, then what was written there.
// Windows are known by their titles, and remembered until the program ends.
#include "platform/basics.h"

int& LastChoice(int unless, ItemId of = 0);  // of: one of several
