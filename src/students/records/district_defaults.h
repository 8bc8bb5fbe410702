#pragma once
// What a new student starts with in this district.
#include <cstdint>

// Keys for what this district adds in the open school year. No other district or year has them.
constexpr int MaxDistrictRefNums = 42'899;
std::uint32_t DistrictRefNum(int n);  // n: from 1 to MaxDistrictRefNums

// The key of a new student's rows in all tables. False: there is none for this record number, and the user has been
// told.
bool NewStudentRefNum(int recordNumber, std::uint32_t& refNum);

int OwnDistrict();              // this district in students' records; in Nebraska with its county: 652005
int StudentDataRuleValue();     // the resident district if none is stated
int DefaultMnTransportation();  // MN_Transportation of a new student

struct StudentSummaryRecord;
struct GeneralStudentRow;
void SetDistrictDefaults(StudentSummaryRecord&), SetDistrictDefaults(GeneralStudentRow&);  // in an empty record
