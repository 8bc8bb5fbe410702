#pragma once
// Window: the user's last choice in the front window: `unless` at first, then what the caller stored there. Windows are
// known by their titles, and remembered until the program ends.
#include "platform/basics.h"

int& LastChoice(int unless, ItemId of = 0);  // of: one of several choices
