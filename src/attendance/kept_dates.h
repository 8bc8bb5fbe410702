#pragma once
#include <vector>

#include "session/school_calendar.h"

// Days are stored by number, and on a morning without school another desk may put off all that follow. Before a window
// writes: true if these days still have the dates that it shows. False: the user has been told.
bool KeepsDates(const SchoolCalendar& shown, const std::vector<int>& days);
