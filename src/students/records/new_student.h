#pragma once
// What a student begins with: a record number, a reference number that nobody has had, a student number.
#include "sql/tables/Sql_Students.h"

// What is proposed where a grade is asked for: a forgotten one should at least be one that the building has. 0: nobody.
std::uint8_t LowestGradeIn(std::int32_t building);

StudentSummaryRecord EmptyStudent();  // as the district presumes new students to be
GeneralStudentRow EmptyGeneralData();

constexpr int NeverGivenStudentNumber = 666;

// These tell the user why they fail, and are 0 then.
// That nobody has this year, and that no picture bears. Hold the lock StudentNumbers until it is stored.
int NewStudentNumber(int grade);
inline constexpr const char* StudentNumbers = "student numbers";
// Claims a free record number by adding the student's row, and gives the record its StuRefNum.
int ClaimRecordNumber(StudentSummaryRecord&);
