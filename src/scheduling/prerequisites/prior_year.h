#pragma once
// The prerequisites of an earlier school year, moved forward into the open one.
#include "scheduling/prerequisites/definitions.h"

namespace scheduling {
struct ImportedPrerequisites {
  PrerequisiteSet groups;
  std::vector<std::string> leftOut;  // a line for each group and entry
  int entriesImported = 0, entriesLeftOut = 0, groupsLeftOut = 0;
};

// An entry is imported if its transcript course has the same number and name that many years later.
ImportedPrerequisites ImportPrerequisitesFromPriorYear(const PrerequisiteSet&, int years, const TranscriptTables&);
}  // namespace scheduling
