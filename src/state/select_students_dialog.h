#pragma once
// Window: chooses the students for a state's file.
#include "students/runs/student_selection.h"

// Opens on All Students, with the caller's other settings. Pass the selection to SelectStudents to get the students.
bool SelectStudentsDialog(StudentSelection&);
