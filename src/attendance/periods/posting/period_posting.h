#pragma once
// Posts a teacher's file, each school day in a transaction of its own. Call ReadReasonsAndCutoffs first.
#include "attendance/periods/posting/drop_file_reader.h"

namespace periods {
inline constexpr char NoMoreRoomText[] = "There is no more room for attendance data for this day.";

enum class IfHeld { Wait, Leave };  // if another user has a student of the file
// False: a day was rolled back, and later ones were not tried. A student is held, or the user has been told.
bool PostDropFile(DropFile&, const SchoolCalendar&, IfHeld);
}  // namespace periods
