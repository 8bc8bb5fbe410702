#pragma once
// Window: the reports Benchmark Query and Standard Query, and their text files.
#include "reports/options.h"
#include "standards/query/query_counts.h"

namespace standards {

void PreviewQuery(const SBDefinitions&, const Query&, const DemographicFilter&);  // load allCourses first

}  // namespace standards
