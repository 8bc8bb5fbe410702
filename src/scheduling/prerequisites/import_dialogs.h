#pragma once
// Window: asks from which year prerequisites are taken over, and tells what came of it.
#include "scheduling/prerequisites/definitions.h"

namespace scheduling {
std::optional<PrerequisiteSet> ImportPrerequisitesDialogs(const TranscriptTables&);  // stores nothing
}
