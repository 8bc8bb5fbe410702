#pragma once
// Window: Student > Add Courses: each student's requests, ticked among the courses that the grade is offered. They are
// saved without asking when the student is left.

void AddCoursesWindow();
