#pragma once
// Window: one day's absences and tardies, for one student after another. From the keyboard: a number or the beginning
// of a name, Return (Alt+A or Alt+P for half a day), and the digit of the code.

void EnterDailyAttendanceWin();
