#pragma once
// Posts what a teacher's file holds, each school day in a transaction of its own. ReadReasonsAndCutoffs first.
#include "attendance/periods/posting/drop_file_reader.h"

namespace periods {
inline constexpr char NoMoreRoomText[] = "There is no more room for attendance data for this day.";

enum class IfHeld { Wait, Leave };  // a student of the file by another desk
// False: a day was rolled back, and the later ones were not tried; somebody is held, or the user has been told.
bool PostDropFile(DropFile&, const SchoolCalendar&, IfHeld);
}  // namespace periods
