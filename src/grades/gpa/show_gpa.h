#pragma once
// Window: "Show GPA": how one student's average comes about, grade by grade.

void RunShowGPA();
