#pragma once
// Window: which students go into a file for a state.
#include "students/runs/student_selection.h"

// Opens on All Students. What the caller has set beside the range stays; SelectStudents gives the students.
bool SelectStudentsDialog(StudentSelection&);
