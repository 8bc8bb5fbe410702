#pragma once
// From a student's schedule to what the search has to place, and back.
#include <optional>
#include <span>
#include <vector>

#include "scheduling/engine/section_masks.h"

namespace scheduling {
using CourseGroups = std::vector<std::vector<int>>;

struct Request {
  int course = 0;
  int part = 0;                        // 1 to 3: this semester or trimester of a course that runs all year
  std::vector<const Choice*> choices;  // in the order in which they are tried
  TermType lockedTerm = Term::None;
  int lockedSection = 0;
  TermType gradedTerm = Term::None;    // of the section in which the student has grades
  std::optional<int> keptPeriod = {};  // of the part of the course before the time frame
  int offered = 0;                     // requests with few sections are placed first
  int timesAsked = 0;                  // how many of the student's requests are for this course
  unsigned courseTerms = 0;            // see SectionMasks::termsOf
  CourseGroups after = {};             // one course of each group must end before this one, if the student has any

  bool isRefusedBy(const Choice& choice) const { return lockedSection == 0 && choice.isFull(); }
};

struct StudentRequests {
  std::vector<Request> requests;       // by course and part
  std::vector<ScheduleSlot> replaced;  // the slots that they stand for
  std::vector<ScheduleSlot> staying;   // and those that the time frame leaves alone
};
StudentRequests buildRequests(const StuSchedGradesRec&, const SectionMasks&);

// One for each request; null: it was not placed.
using Placement = std::vector<const Choice*>;

struct NewSchedule {
  std::vector<ScheduleSlot> slots;  // by course; may be more than fit in a schedule
  std::vector<int> gradesRemoved;   // courses that the student no longer has in the term of their grades
};
// Grades stay with their course and term. A request that was not placed keeps them, and is locked to that term.
NewSchedule rewriteSchedule(const StudentRequests&, const Placement&);

// Fewest sections first. Ties are broken by course and part, ascending or descending.
enum class Ties { Ascending, Descending };
void sortRequests(std::vector<const Request*>&, Ties);
}  // namespace scheduling
