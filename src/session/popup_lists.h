#pragma once
// Window: popup choice lists that follow the open building's settings. Rebuild them when those have been read or
// changed.

// 1600, 1700: item n is number n - 1, and 0 none.
void RebuildTeacherAndRoomPopups(bool teachers = true, bool rooms = true);
