#pragma once
// Window: the honor roll of a grading period, a list for each level. With Alt held at OK it lists all students.

void RunHonorRoll();
