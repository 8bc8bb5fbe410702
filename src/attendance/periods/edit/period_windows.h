#pragma once
// Window: Edit Period Attendance: the students of one day, or the days of one student.

void EditPeriodAttendanceCommand();
