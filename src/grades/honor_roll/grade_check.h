#pragma once
// Grades of which a single one keeps a student off a level of the honor roll, whatever the average.

bool HonorRollGradeCheck(int grade, int gradingScale, int level);  // false: this is such a grade. Levels count from 0
