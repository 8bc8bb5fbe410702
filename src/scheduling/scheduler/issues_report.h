#pragma once
// Window: the students who did not get all sections in a scheduling run, and why.
#include "scheduling/engine/schedule_runs.h"

void ScheduleIssuesReport(const scheduling::SchedulingResult&);
