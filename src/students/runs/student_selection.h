#pragma once
// "Which students?": the answer that reports, labels and files begin with.
#include <functional>
#include <string_view>
#include <vector>

struct StudentSummaryRecord;

enum class PickBy { Number = 1, Chosen, Grade, Advisor, All };

struct StudentSelection {
  PickBy by = PickBy::Number;
  int from = 0, to = 0;     // student numbers, grades (98: adults) or teacher numbers; both belong to the range
  int pickUp = 0;           // the student number with which printing starts; 0, or nobody's: with the first
  std::vector<int> chosen;  // record numbers
  // What the user did not choose one by one:
  bool members = true;    // active students alone. Where the Alt key brings in the others, clear it
  bool reported = false;  // only students who are reported to the state
  std::function<bool(const StudentSummaryRecord&)> only{};  // a report's own condition
  // And for all:
  bool adults = false;     // too
  bool levels = false;     // grades are places in GradeLevels, so that kindergarten has its groups
  bool keepOrder = false;  // chosen students stay in the order in which they were chosen
};

int FindSelectableStudentByNumber(StudentSelection, int studentID);  // whatever the range. Record number; 0: nobody

bool MatchesAnybody(const StudentSelection&);

// Record numbers of the open building's students in the order of printing: by grade or advisor when chosen so, then by
// name. Nobody: the user reads `none`. A range may be typed backwards.
std::vector<int> SelectStudents(const StudentSelection&,
                                std::string_view none = "No students matched the selection criteria.");
