#include "platform/console.h"

#include <cstdlib>

namespace {
bool inUse = false;
}

void Console_Use() {
  inUse = true;
  setenv("QT_QPA_PLATFORM", "offscreen", 1);  // texts can still be measured
}

bool Console_InUse() { return inUse; }
