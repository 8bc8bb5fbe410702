#pragma once
// Window: "Show GPA": how one student's average is calculated, grade by grade.

void RunShowGPA();
