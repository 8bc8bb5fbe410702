#pragma once
// Whether all of a student's requests fit around the classes that stay, ignoring seats and prerequisites.
#include "scheduling/engine/search.h"

namespace scheduling {
struct ConflictRequest {
  Request request;
  bool isToBlame = false;
};

enum class Blame { Unasked, Found };
// If the requests can't all be placed: all of them, and the classes that stay and are in their way. Otherwise none.
std::vector<ConflictRequest> conflictsOf(const StuSchedGradesRec&, const SectionMasks&, RunRules, Blame, Patience&);
}  // namespace scheduling
