#pragma once
// Window: who has received certain grades, such as every D and F of a quarter: by student, by teacher, or both.

void RunGradeReport();
void RunMidtermGradeReport();
