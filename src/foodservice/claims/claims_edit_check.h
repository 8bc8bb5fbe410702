#pragma once
// Window: the Claims Edit Check: day by day the meals served at each price, beside the students entitled to them.
#include "foodservice/reports/report_options.h"
#include "session/school_calendar.h"

void LaunchClaimsEditCheck();
// `include` by MealTime; both dates are school days. LoadSpecialAttAllGrades first.
void RunClaimsEditCheck(const LunchReport&, const SchoolCalendar&);
