#pragma once
// Window: Print Student Data: a student's general data and contacts, the schedule with its grades, or both, on paper or
// in a text file. The user chooses, and may ask for all students of the building.
#include <cstdint>

enum class StudentData : std::uint8_t { General = 1, Schedule, Both };
void GeneralData_PrintStudent(int recordNumber, StudentData proposed = StudentData::General, bool midterms = false);
