#pragma once
// Window: Student > Add Courses: each student's requests, checked off among the courses offered to the grade. They are
// saved without asking when the user moves on.

void AddCoursesWindow();
