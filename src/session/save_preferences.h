#pragma once
// Preferences are written to their file after each command, and when a window saves them, so they survive a crash.

void SavePreferences();  // only if they have changed, and never if they could not be read
