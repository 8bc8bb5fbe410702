#pragma once
// Window: which period attendance a list or a form shows.
#include "attendance/period_lists.h"
#include "platform/fields.h"

// Asks what to count, of class periods or else of half days. False: cancelled, and the criterion is as it was.
bool PAListOptionsDialog(PeriodAttendanceCriterion&, bool byPeriod);
