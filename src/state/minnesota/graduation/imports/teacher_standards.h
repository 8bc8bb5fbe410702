#pragma once
// High standards that teachers have sent from their grade books, on their way to the students.
#include <string>
#include <string_view>
#include <vector>

#include "grades/teacher_to_office/post_grades.h"

// One teacher's waiting rows of the open building and year are posted and removed or, after a failure that the user has
// been told, all go on waiting. The caller holds Lock_Standards; the students and the course table are in memory.
// `leftOut` gets a line for each result of a student who is no longer in the course.
Posted ImportTeacherHighStandards(int teacher, std::string_view teacherName, std::vector<std::string>& leftOut);
