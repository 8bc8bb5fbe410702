#pragma once
// The sections that the Scheduling Aid has to place, the hardest first.
#include <optional>
#include <vector>

#include "scheduling/engine/co_requests.h"

namespace scheduling {
struct SchedAidUnit {
  int course, section;
  int alike = 0;  // sections of the course to place, including this one; if it runs all year, only those in this term
  int score = 0;  // the higher, the harder
  bool isFullyConstrained = false;  // it can be in only one term and one period
};

// These tell the user of the first course whose sections can't be placed as they are.
bool SchedulingAid_CheckYearCourses();
std::optional<std::vector<SchedAidUnit>> SchedulingAid_BuildUnits(const CoRequests&, TimeFrame);

std::vector<TermType> eligibleTermsIn(TimeFrame, int course, int section);
}  // namespace scheduling
