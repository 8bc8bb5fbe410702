#pragma once
// The assignments of licensed staff, made from the open building's courses and its students' schedules.

namespace star {
// MarchInitial first removes every assignment. The others keep those that exist, but for their code and pupils, and ask
// whether to remove those whose class has moved or ended.
enum class Timeframe { October = 1, MarchInitial, MarchSubsequent };

bool ImportStarCourseData(Timeframe);                   // all or nothing; false: the user has been told
int StarGradeLevel(int lowestGrade, int highestGrade);  // of a class, as the state counts
}  // namespace star
