#pragma once
// Window: the Claims Edit Check: day by day the meals served at each price, beside the students entitled to them.
#include "foodservice/reports/report_options.h"

void LaunchClaimsEditCheck();
void RunClaimsEditCheck(const LunchReport&);  // `include` by MealTime. LoadSpecialAttAllGrades first
