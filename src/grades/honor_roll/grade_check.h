#pragma once
// Grades that keep a student off a level of the honor roll, whatever the average. One is enough.

bool HonorRollGradeCheck(int grade, int gradingScale, int level);  // false: this is such a grade. Levels count from 0
