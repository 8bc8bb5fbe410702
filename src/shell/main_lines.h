#pragma once
// Window: the lines of text in the main window.
#include "platform/basics.h"

void DrawMainLines(const Rect&);  // the district, the day and the program
void RefreshSchoolDayLine();      // the calendar may have changed
