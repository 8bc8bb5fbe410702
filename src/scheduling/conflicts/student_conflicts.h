#pragma once
// Whether all of a student's requests could be placed beside the classes that stay, whatever the seats and
// prerequisites.
#include "scheduling/engine/search.h"

namespace scheduling {
struct ConflictRequest {
  Request request;
  bool isToBlame = false;
};

enum class Blame { Unasked, Found };
// All of the student's requests when they can't be placed, and the classes that stay and are in their way; else none.
std::vector<ConflictRequest> conflictsOf(const StuSchedGradesRec&, const SectionMasks&, RunRules, Blame, Patience&);
}  // namespace scheduling
