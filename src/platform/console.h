#pragma once
// For tools that use the program's rules on a machine without a display.

void Console_Use();  // before all else: no display is opened, and WarningBox writes to the standard error
bool Console_InUse();
