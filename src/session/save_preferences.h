#pragma once
// Preferences reach their file after each command, and when a window saves them, whatever becomes of the program then.

void SavePreferences();  // if they have changed; not those that could not be read
