#include "state/minnesota/graduation/reported_students.h"

#include <algorithm>

namespace graduation {
Students StudentsWhere(const std::function<bool(Student)>& wanted, bool (*order)(int, int)) {
  std::vector<int> found;
  for (int n = 1; MemList_IsValidIndex(n); ++n)
    if (IsActiveGradeStudentInBuilding(MemoryList[n]) && wanted(MemoryList[n])) found.push_back(n);
  std::ranges::sort(found, order);
  return StudentsAt(found);
}

Students StudentsAt(const std::vector<int>& recordNumbers) {
  Students students;
  for (const int recordNumber : recordNumbers) students.push_back(&MemoryList[recordNumber]);
  return students;
}
}  // namespace graduation
