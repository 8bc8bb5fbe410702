#pragma once
// Window: the students whose requests can't all be placed: totals by grade, and a printed list with the courses.

void StudentConflictsCommand();
void ConflictsForAStudentCommand();
