#include "students/runs/student_selection.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "platform/alerts.h"
#include "session/session.h"
#include "session/student_index.h"

namespace {
const StudentSummaryRecord& student(int recordNumber) { return MemoryList[static_cast<std::size_t>(recordNumber)]; }

int valueOf(const StudentSelection& choice, const StudentSummaryRecord& s) {
  if (choice.by != PickBy::Grade) return choice.by == PickBy::Number ? s.StudentID : s.Homeroom;
  return choice.levels && s.Grade != AdultGrade ? GradeLevelIndex(s) : s.Grade;
}

bool isWanted(const StudentSelection& choice, const StudentSummaryRecord& s) {
  if (!(choice.adults ? IsActiveGrade98StudentInBuilding(s) : IsActiveGradeStudentInBuilding(s))) return false;
  if (choice.by == PickBy::Chosen) return true;
  if (choice.only && !choice.only(s)) return false;
  if ((choice.members && !s.IsMember) || (choice.reported && s.IsLeftOutOfStateReports)) return false;
  if (choice.by == PickBy::All) return true;
  const auto [low, high] = std::minmax(choice.from, choice.to);
  const int value = valueOf(choice, s);
  return value >= low && value <= high;
}

void sort(std::vector<int>& students, PickBy by) {
  std::ranges::sort(students, by == PickBy::Grade     ? CompareStudents_GradeName
                              : by == PickBy::Advisor ? CompareStudents_HomeroomName
                                                      : CompareStudents_Name);
}
}  // namespace

int FindSelectableStudentByNumber(StudentSelection choice, int studentID) {
  choice.by = PickBy::All;
  for (int n = 1; MemList_IsValidIndex(n); ++n)  // another building may use the number too
    if (student(n).StudentID == studentID && isWanted(choice, student(n))) return n;
  return 0;
}

bool MatchesAnybody(const StudentSelection& choice) {
  for (int n = 1; MemList_IsValidIndex(n); ++n)
    if (isWanted(choice, student(n))) return true;
  return false;
}

std::vector<int> SelectStudents(const StudentSelection& choice, std::string_view none) {
  std::vector<int> found = choice.chosen;
  if (choice.by != PickBy::Chosen) {
    found.resize(MemoryList.size() - 1);
    std::iota(found.begin(), found.end(), 1);
  }
  std::erase_if(found, [&](int n) { return !MemList_IsValidIndex(n) || !isWanted(choice, student(n)); });
  if (found.empty()) WarningBox(none);
  if (choice.by == PickBy::Chosen && choice.keepOrder) return found;

  sort(found, choice.by);
  if (choice.by == PickBy::Chosen || choice.pickUp <= 0) return found;
  const auto first = std::ranges::find(found, choice.pickUp, [](int n) { return student(n).StudentID; });
  if (first != found.end()) found.erase(found.begin(), first);
  return found;
}
