#pragma once
// Window: which period attendance a list or a form shows.
#include "attendance/period_lists.h"
#include "platform/fields.h"

// Asks what to count, in class periods or in half days. False: canceled, and the criterion is as it was.
bool PAListOptionsDialog(PeriodAttendanceCriterion&, bool byPeriod);
