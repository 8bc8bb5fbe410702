#pragma once
// Window: adding or changing one result of a student, for a standard or for a benchmark.
#include <optional>
#include <span>

#include "standards/sb_definitions.h"

namespace standards {

// `others` are the student's other results. None: canceled, or nothing was touched.
// The new one takes its kind, student, grade level, year, term and date from `proposed`.
std::optional<SBResult> AddResultDialog(const SBDefinitions&, const SBResult& proposed,
                                        std::span<const SBResult> others);
std::optional<SBResult> EditResultDialog(const SBDefinitions&, const SBResult&, std::span<const SBResult> others);

}  // namespace standards
