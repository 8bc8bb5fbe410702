#pragma once
// Window: whom a scheduling run could not give all sections, and why.
#include "scheduling/engine/schedule_runs.h"

void ScheduleIssuesReport(const scheduling::SchedulingResult&);
