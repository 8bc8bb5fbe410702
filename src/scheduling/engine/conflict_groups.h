#pragma once
// Which requests are to blame when a student's can't all be placed.
#include "scheduling/engine/search.h"

namespace scheduling {
// All requests that belong to a group that can't be placed, of the smallest size that has such a group: from 2 to 6,
// and fewer than all. Empty: there is none. Seats and prerequisites play no part.
std::vector<const Request*> cannotSitTogether(std::vector<const Request*>, RunRules, Patience&);
}  // namespace scheduling
