#pragma once
// Window: MARSS Edit Student Data: a student's status lines, and what else the state's student file needs.

void MarssStudentWin_Open();
