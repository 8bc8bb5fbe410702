#pragma once
// Which requests are to blame when a student's can't all be placed.
#include "scheduling/engine/search.h"

namespace scheduling {
// Finds the smallest size of group (2 to 6, but not all requests) that can't be placed. Returns all requests in such
// groups; empty: there are none. Ignores seats and prerequisites.
std::vector<const Request*> cannotSitTogether(std::vector<const Request*>, RunRules, Patience&);
}  // namespace scheduling
