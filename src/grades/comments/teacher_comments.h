#pragma once
// The open building's 99 comments that teachers put next to grades. Schedules store their numbers.
#include <cstddef>
#include <string>

#include "sql/tables/Sql_SysInfo_Grades.h"

constexpr std::size_t TermComment = 2;  // index in GradeSet::comment of the one that is entered and printed

// These tell the user when they fail.
bool LoadStudentComments();
bool SaveComments(const StudentCommentTexts&);  // all of them or none

std::string TeacherCommentText(int number);  // empty for 0 and for numbers without a comment
