#pragma once
// Window: Mass Assign Attendance: one mark in every period of a day, for a grade or for everybody.

void MassAssignAttendanceCommand();
