#pragma once
// What a new student starts with in this district.
#include <cstdint>

// The key of a new student's rows in all tables. False: there is none for this record number, and the user has been
// told.
bool NewStudentRefNum(int recordNumber, std::uint32_t& refNum);

int StudentDataRuleValue();  // the resident district when none is stated
