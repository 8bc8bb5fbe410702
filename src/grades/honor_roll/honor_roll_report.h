#pragma once
// Window: the honor roll of a grading period, with a list for each level. Holding Alt at OK lists all students.

void RunHonorRoll();
