#pragma once
// Window: the commands that give students their sections.

void ScheduleStudentsCommand();
void ScheduleAStudentCommand();  // also while schedules are locked
