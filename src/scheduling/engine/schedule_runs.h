#pragma once
// Scheduling students into classes, from their requests to their stored schedules. Load the course table before.
#include <chrono>
#include <cstdint>
#include <vector>

#include "scheduling/engine/placement.h"
#include "scheduling/locked_schedules.h"
#include "scheduling/prerequisites/definitions.h"

namespace scheduling {
struct SchedulingIssue {
  int recordNumber;
  bool timedOut = false;
  bool overloaded = false;  // the parts of the year courses need more slots than a schedule has: it stays as it was
  int fullCourse = 0, prerequisiteCourse = 0;
  std::vector<int> unplaced = {};       // courses with a request that is left without a section
  bool hasNoPlace = false;              // all of them are
  std::vector<int> gradesRemoved = {};  // courses that went into another term, or would for who may change grades
};

struct SchedulingResult {
  bool isComplete = false;              // else stopped, or the user knows what failed; whoever came before is stored
  std::vector<SchedulingIssue> issues;  // in the order of scheduling
  std::chrono::seconds limit{};         // for one student
};

struct SchedulingRun {
  LockedSchedules& schedules;  // whose lock the run ends
  const StudentRun& students;  // as read from them
  const PrerequisiteSet& prerequisites;
  TimeFrame frame;
  RunRules rules;
  std::uint32_t seed;  // for the order of students, and of sections that are equally full
};

// The highest grade first. Their seats are given anew, but for the locked ones; all other students keep theirs.
SchedulingResult ScheduleIntoClasses(const SchedulingRun&, int fromGrade, int toGrade, bool byGender);
SchedulingResult ScheduleAStudent(const SchedulingRun&, int recordNumber);

bool StudentHasGradesInTimeFrame(const StuSchedGradesRec&, TimeFrame);
}  // namespace scheduling
