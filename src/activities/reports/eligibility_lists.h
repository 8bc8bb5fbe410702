#pragma once
// Window: Eligibility Lists: for each activity, the form that the principal signs.
#include "activities/activity_data.h"

void EligibilityListsCommand();
void PrintEligibilityLists(const ActivityDefs&, std::span<const ActivityDef> chosen,
                           int semester);  // chosen: only active ones
