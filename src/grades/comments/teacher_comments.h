#pragma once
// The 99 remarks of the open building that teachers put beside grades. Schedules hold their numbers.
#include <cstddef>
#include <string>

#include "sql/tables/Sql_SysInfo_Grades.h"

constexpr std::size_t TermComment = 2;  // the one of GradeSet::comment that is entered and printed

// These tell the user when they fail.
bool LoadStudentComments();
bool SaveComments(const StudentCommentTexts&);  // all of them or none

std::string TeacherCommentText(int number);  // of 0, or a number that no comment has: empty
