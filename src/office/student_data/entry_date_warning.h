#pragma once

// Call before one is changed in Wisconsin. Warns once per run of the program. True: the user has just been told.
bool WarnOfEntryDates();
