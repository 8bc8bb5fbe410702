#pragma once
// Window: adding and changing the instances of a standard or a benchmark.
#include <functional>
#include <optional>
#include <vector>

#include "standards/sb_definitions.h"

namespace standards {

// For one grade level, or for each of the chosen courses; none: canceled. Does not check whether they exist already.
std::vector<SBDefinition> AddInstancesDialog(SBKind, const SBKey& parent);

// None: canceled, or nothing was touched. `taken` tells why another ID can't be used; empty: it can.
std::optional<SBDefinition> EditInstanceDialog(SBKind, const SBDefinition&,
                                               const std::function<std::string(std::string_view id)>& taken);

}  // namespace standards
