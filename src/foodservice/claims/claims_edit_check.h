#pragma once
// Window: the Claims Edit Check: each day's meals served at each price, next to the students entitled to them.
#include "foodservice/reports/report_options.h"
#include "session/school_calendar.h"

void LaunchClaimsEditCheck();
// `include`: by MealTime. Both dates must be school days. Call LoadSpecialAttAllGrades first.
void RunClaimsEditCheck(const LunchReport&, const SchoolCalendar&);
