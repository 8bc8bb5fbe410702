#pragma once
// High standards that teachers have sent from their grade books, on their way to the students.
#include <string_view>

#include "grades/teacher_to_office/post_grades.h"

// One teacher's waiting rows of the open building and year are posted and removed or, after a failure that the user has
// been told, all go on waiting. The caller holds Lock_Standards; the students and the course table are in memory.
Posted ImportTeacherHighStandards(int teacher, std::string_view teacherName);
