#pragma once
// Window: Meals Served and A La Carte Items Served: what was sold on each day, in units and in dollars.
#include "foodservice/reports/report_options.h"

void LaunchMealsServedReport();
void LaunchAlaCarteItemsServedReport();

void RunMealsServedReport(const LunchReport&);
void RunAlaCarteItemsServed(const LunchReport&);
