#pragma once
// Window: "Grade Point Averages": a line for each student with the averages and credits as of a grading period.

void RunGradePointAverages();
