#pragma once
// Window: one student's whole year: the code of every day, and the codes with which membership begins and ends.

void EditAttendanceWin_Open();
