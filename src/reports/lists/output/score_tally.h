#pragma once
// Window: the table above a list of one test: how many girls and boys of each grade have a score in the range.
#include "reports/lists/run/test_results.h"

void DrawGenderTally(const lists::GenderTally&);  // from lineY on
