#pragma once
// Places one student: as many requests as fit together, under the strictest rules that let any be placed.
#include "scheduling/engine/search.h"

namespace scheduling {
struct Placed {
  Placement placement;  // by request
  bool timedOut = false;
  // What prevented a schedule with all requests, even if weaker rules then found one. 0: nothing.
  int fullCourse = 0, prerequisiteCourse = 0;
  bool operator==(const Placed&) const = default;
};

// For the entire year, takes the first placement in the order of the choices; otherwise the least filled one. Keeps
// clear of the classes that the student has anyway: slots that stay, and sections that are locked.
Placed place(const StudentRequests&, const SectionMasks&, RunRules, Ties, Patience&);

// The same, but a course leaves the term of its grades only if that places more requests.
Placed placeKeepingGrades(const StudentRequests&, const SectionMasks&, RunRules, Ties, Patience&);
}  // namespace scheduling
