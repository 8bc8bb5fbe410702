#pragma once
// Posts what a teacher's file holds, each school day in a transaction of its own. ReadReasonsAndCutoffs first.
#include "attendance/periods/posting/drop_file_reader.h"

namespace periods {
inline constexpr char NoMoreRoomText[] = "There is no more room for attendance data for this day.";

// False: a day was rolled back, and the later ones were not tried; the user cancelled, or has been told.
bool PostDropFile(DropFile&, const SchoolCalendar&);
}  // namespace periods
