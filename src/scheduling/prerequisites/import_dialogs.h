#pragma once
// Window: asks from which year to import prerequisites, and shows the results.
#include "scheduling/prerequisites/definitions.h"

namespace scheduling {
std::optional<PrerequisiteSet> ImportPrerequisitesDialogs(const TranscriptTables&);  // stores nothing
}
