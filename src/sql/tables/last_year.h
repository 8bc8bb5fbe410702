#pragma once
// Rows of the school year before the open one, for commands that carry them over. `year` is the open one. False: the
// user has been told why.
#include <cstdint>
#include <vector>

#include "sql/tables/Sql_Courses.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_Marss.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "sql/tables/Sql_Students.h"

// Over the second connection, which the command opens first. Students are at their record numbers of that year.
bool InMem_InitLastYearStudentsMem(int year, std::vector<StudentSummaryRecord>&);
bool InMem_InitLastYearGeneralStudentMem(int year, std::vector<GeneralStudentRow>&);
bool InMem_InitLastYearMarssMem(int year, ByStuRefNum<MarssStatusLine>&);
bool InMem_InitLastYearEnrollHistMem(int year, ByStuRefNum<EnrollmentHistoryRecord>&);

// Also over the second connection: the accounts by StuRefNum, their transactions, and the families' balances.
bool InMem_InitLastYearStudentLunchMem(int year, std::unordered_map<std::uint32_t, StudentLunchRecord>&);
bool InMem_InitLastYearLunchTransMem(int year, std::vector<LunchRow>&, LunchRows = LunchRows::All);
bool InMem_InitLastYearFamilyLunchMem(int year, std::vector<FamilyLunchAccount>&);

// The building's courses with their sections, by number from 1 to 599; from the open database.
bool InMem_InitLastYearCoursesMem(int year, std::int32_t building, std::vector<NewCoursesStruct>&);
