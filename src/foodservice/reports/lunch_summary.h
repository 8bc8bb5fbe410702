#pragma once
// Window: the Lunch Summary: every account over a range of days, on paper or in a file.
#include "foodservice/reports/report_options.h"

void LaunchLunchSummaryReport();
void RunLunchSummary(const LunchReport&);  // its first check box: payments only
