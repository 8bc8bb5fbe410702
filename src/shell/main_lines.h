#pragma once
// Window: the lines of text in the main window.
#include <string>

#include "platform/basics.h"

std::string ProgramVersionText();
void DrawMainLines(const Rect&);  // the district, the day and the program
// Call before each command; reads the calendar once a day. Not while the window is painted: if the server is gone, a
// message would appear.
void FollowSchoolCalendar();
void RefreshSchoolDayLine();  // call when the calendar may have changed
