#pragma once
// Window: the lines of text in the main window.
#include <string>

#include "platform/basics.h"

std::string ProgramVersionText();
void DrawMainLines(const Rect&);  // the district, the day and the program
void RefreshSchoolDayLine();      // the calendar may have changed
