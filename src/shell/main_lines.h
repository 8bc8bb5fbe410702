#pragma once
// Window: the lines of text in the main window.
#include <string>

#include "platform/basics.h"

std::string ProgramVersionText();
void DrawMainLines(const Rect&);  // the district, the day and the program
// Before each command, and read once a day. Not while the window is painted: the server may be gone by then, and a
// message would come.
void FollowSchoolCalendar();
void RefreshSchoolDayLine();  // the calendar may have changed
