#pragma once
// Window: a student who goes to another building leaves an advisor, a locker and classes behind: their numbers would
// mean something else there. So would the state's number of the building.
#include "office/student_data/edited_student.h"

// Clears them, if the user agrees. False: the student is not to be saved yet.
bool SettleBuildingChange(int recordNumber, StudentRecords& now, const StudentRecords& stored);
