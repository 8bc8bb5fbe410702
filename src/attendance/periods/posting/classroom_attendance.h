#pragma once
// Window: Classroom Attendance: the drop folder, how often it is checked, and what teachers are asked for.

void ClassroomAttendanceCommand();
