#pragma once
// Placing one student: as many requests as go together, under the strictest rules that let any be placed.
#include "scheduling/engine/search.h"

namespace scheduling {
struct Placed {
  Placement placement;  // by request
  bool timedOut = false;
  // What stood in the way of a schedule with all requests, also where weaker rules then found one. 0: nothing.
  int fullCourse = 0, prerequisiteCourse = 0;
  bool operator==(const Placed&) const = default;
};

// The entire year takes the first placement in the order of the choices; the rest of a year the least filled one.
// Nothing is placed where the student sits anyway: in a slot that stays, or locked into a section.
Placed place(const StudentRequests&, const SectionMasks&, RunRules, Ties, Patience&);

// The same, but a course with grades goes into another term, where it has none, only if that places more requests.
Placed placeKeepingGrades(const StudentRequests&, const SectionMasks&, RunRules, Ties, Patience&);
}  // namespace scheduling
