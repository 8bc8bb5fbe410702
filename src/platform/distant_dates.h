#pragma once
// Dates before 1904 or after February 6, 2040, which other programs have stored. They travel as the seconds of that
// day: Date_SecondsToRecord turns them back, so that every window shows and saves them as they were. None can be typed.
#include "platform/dates.h"

Seconds1904 Date_FromStored(const DateTimeFields&);  // all others as Date_RecordToSeconds has them
