#pragma once
// High standards sent from teachers' grade books, to be posted to the students.
#include <string>
#include <string_view>
#include <vector>

#include "grades/teacher_to_office/post_grades.h"

// Posts and removes one teacher's waiting rows of the open building and year. On failure, all of them stay, and the
// user has been told. The caller holds Lock_Standards, and has the students and the course table in memory. `leftOut`
// gets a line for each result of a student who is no longer in the course.
Posted ImportTeacherHighStandards(int teacher, std::string_view teacherName, std::vector<std::string>& leftOut);
