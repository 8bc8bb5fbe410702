#pragma once
// For tools that use the program's rules on a machine without a display.

void Console_Use();  // call first: no display is opened, and WarningBox writes to standard error
bool Console_InUse();
