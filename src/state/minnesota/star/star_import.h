#pragma once
// Makes the assignments of licensed staff from the open building's courses and its students' schedules.

namespace star {
// MarchInitial first removes every assignment. The others change only the code and pupils of existing ones, and ask
// whether to remove those whose class has moved or ended.
enum class Timeframe { October = 1, MarchInitial, MarchSubsequent };

bool ImportStarCourseData(Timeframe);                   // all or nothing; false: the user has been told
int StarGradeLevel(int lowestGrade, int highestGrade);  // the state's code for such a class
}  // namespace star
