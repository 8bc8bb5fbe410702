#pragma once
// Window: dropping, adding and re-entering a student on a school day.
#include "students/records/enrollment_changes.h"

// Ask which student, on which school day, and with which code. Iowa asks for everything that its enrollment history
// keeps. The request's code is the one proposed at first. False: canceled.
bool DropStudentDialog(EnrollmentRequest&), AddStudentDialog(EnrollmentRequest&),
    ReEnterStudentDialog(EnrollmentRequest&);

void DropStudentCommand(), AddStudentCommand(), ReEnterStudentCommand();  // ask, and do it
