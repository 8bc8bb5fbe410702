#pragma once
// Window: adding a student on a school day.
#include "students/enrollment_changes.h"

// Which student enters on which school day, and with which code; Iowa asks for all that its enrollment history keeps.
// The code is the one proposed at first. False: cancelled.
bool AddStudentDialog(EnrollmentRequest&);
void AddStudentCommand();  // asks, and adds
