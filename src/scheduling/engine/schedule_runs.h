#pragma once
// Schedules students into classes, from their requests to their stored schedules. Load the course table first.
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
  bool overloaded = false;  // year-long courses need more slots than a schedule has; it stays as it was
  int fullCourse = 0, prerequisiteCourse = 0;
  std::vector<int> unplaced = {};       // courses with a request that is left without a section
  bool hasNoPlace = false;              // no request has a section
  std::vector<int> gradesRemoved = {};  // courses that moved to another term, or would if the user could change grades
};

struct SchedulingResult {
  bool isComplete = false;              // false: stopped, or the user knows what failed; earlier students are stored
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

// The highest grade first. Their seats are assigned again, except locked ones; all other students keep theirs.
SchedulingResult ScheduleIntoClasses(const SchedulingRun&, int fromGrade, int toGrade, bool byGender);
SchedulingResult ScheduleAStudent(const SchedulingRun&, int recordNumber);

bool StudentHasGradesInTimeFrame(const StuSchedGradesRec&, TimeFrame);
}  // namespace scheduling
