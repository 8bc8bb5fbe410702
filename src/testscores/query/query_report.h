#pragma once
// Window: the report of the Test Scores Query: counts by grade and sex, and the students who reached the mark.
#include "reports/options.h"
#include "testscores/query/query_counts.h"

namespace testscores {
void PreviewScoresQuery(const ScoresQuery&, const DemographicFilter&);
}  // namespace testscores
