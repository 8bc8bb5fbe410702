#pragma once
// Window: Classroom Attendance: the drop folder, how often it is looked at, and what teachers are asked for.

void ClassroomAttendanceCommand();
