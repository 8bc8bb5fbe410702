#pragma once
// Window: a student who moves to another building leaves the advisor, the locker and the classes behind. Their numbers
// would mean something else there, and so would the state's number of the building.
#include "office/student_data/edited_student.h"

// Clears them, if the user agrees. False: do not save the student yet.
bool SettleBuildingChange(int recordNumber, StudentRecords& now, const StudentRecords& stored);
