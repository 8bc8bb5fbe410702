#pragma once
// Window: what the Discipline Query and the Discipline Summary ask for. None: canceled.
#include "discipline/reports/discipline_query.h"

namespace discipline {
std::optional<DisciplineQueryOptions> DisciplineQueryDialog(const DisciplineCodeTables&);
std::optional<DisciplinePeriod> DisciplineSummaryDialog();
}  // namespace discipline
