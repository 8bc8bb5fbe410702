#pragma once
// Window: Renumber Students: a new student number for one student, or new ones for a grade in the order of names.

void RenumberStudentsCommand();

// False: no number has changed, and the user knows.
bool RenumberStudent(int recordNumber, int newNumber);
bool RenumberGrade(int grade, int firstNumber);  // skips numbers that are in use
