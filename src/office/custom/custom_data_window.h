#pragma once
// Window: Edit > Edit Student Custom Data: one student's values of the custom fields that the building uses this year.
void EditStudentCustomDataCommand();
