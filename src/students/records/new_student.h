#pragma once
// What a new student gets: a record number, a reference number that nobody has had, and a student number.
#include "sql/tables/Sql_Students.h"

// The default where a grade is asked for: if the user forgets it, the building at least has that grade. 0: no students.
std::uint8_t LowestGradeIn(std::int32_t building);

StudentSummaryRecord EmptyStudent();  // with the district's defaults
GeneralStudentRow EmptyGeneralData();

constexpr int NeverGivenStudentNumber = 666;

// These return 0 if they fail, and tell the user why.
// A number that no student has this year and no picture uses. Hold the lock StudentNumbers until it is stored.
int NewStudentNumber(int grade);
inline constexpr const char* StudentNumbers = "student numbers";
// Claims a free record number by adding the student's row, and gives the record its StuRefNum.
int ClaimRecordNumber(StudentSummaryRecord&);
