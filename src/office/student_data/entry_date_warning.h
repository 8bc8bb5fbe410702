#pragma once

// Before one is changed in Wisconsin; once until the program ends. True: the user has just been told.
bool WarnOfEntryDates();
