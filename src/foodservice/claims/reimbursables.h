#pragma once
// Window: the Lunch Reimbursables Report, and before it the students who bought in a pricing group that is not theirs.
#include "foodservice/reports/report_options.h"

void LaunchReimbursablesReport();
void RunReimbursablesReport(const LunchReport&, std::optional<int> residentStatus = {});
