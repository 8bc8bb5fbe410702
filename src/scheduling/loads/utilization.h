#pragma once
// Window: the timetable of every teacher, or of every room, with the size of each class.

void TeacherUtilizationCommand();
void RoomUtilizationCommand();
