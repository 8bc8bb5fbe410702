#pragma once
#include <vector>

#include "session/school_calendar.h"

// Call before a window writes. True: these days still have the dates that it shows. False: the user has been told. Days
// are stored by number, and on a morning without school another user may postpone all later ones.
bool KeepsDates(const SchoolCalendar& shown, const std::vector<int>& days);
