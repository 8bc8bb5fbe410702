#pragma once
// Window: the students whose requests can't all be placed: how many of each grade, and on paper for which courses.

void StudentConflictsCommand();
void ConflictsForAStudentCommand();
