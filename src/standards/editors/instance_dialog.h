#pragma once
// Window: adding and changing the instances of a standard or a benchmark.
#include <functional>
#include <optional>
#include <vector>

#include "standards/sb_definitions.h"

namespace standards {

// For one grade level, or for each of the courses chosen; none: cancelled. Whether they exist already is not asked.
std::vector<SBDefinition> AddInstancesDialog(SBKind, const SBKey& parent);

// None: cancelled, or nothing was touched. `taken` tells why another ID can't be used; empty: it can.
std::optional<SBDefinition> EditInstanceDialog(SBKind, const SBDefinition&,
                                               const std::function<std::string(std::string_view id)>& taken);

}  // namespace standards
