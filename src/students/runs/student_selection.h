#pragma once
// "Which students?": the answer that reports, labels and files begin with.
#include <functional>
#include <string_view>
#include <vector>

struct StudentSummaryRecord;

enum class PickBy { Number = 1, Chosen, Grade, Advisor, All };

struct StudentSelection {
  PickBy by = PickBy::Number;
  int from = 0, to = 0;     // student numbers, grades (98: adults) or teacher numbers; both ends are included
  int pickUp = 0;           // the student number at which printing starts; 0 or unknown: the first one
  std::vector<int> chosen;  // record numbers
  // Only if the students were not chosen one by one:
  bool members = true;    // only active students. Clear it where the Alt key adds the others
  bool reported = false;  // only students who are reported to the state
  std::function<bool(const StudentSummaryRecord&)> only{};  // a report's own condition
  // For all choices:
  bool adults = false;     // include adults
  bool levels = false;     // grades are indexes in GradeLevels, so that kindergarten has its groups
  bool keepOrder = false;  // chosen students stay in the order chosen
};

int FindSelectableStudentByNumber(StudentSelection, int studentID);  // outside the range, too. Record number; 0: nobody

bool MatchesAnybody(const StudentSelection&);

// Record numbers of the open building's students in printing order: by grade or advisor if chosen that way, then by
// name. If there is nobody, the user reads `none`. A range may be typed backwards.
std::vector<int> SelectStudents(const StudentSelection&,
                                std::string_view none = "No students matched the selection criteria.");
