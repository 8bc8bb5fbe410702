#pragma once
// Window: Confirm Ending Days.
#include "grades/report_cards/ending_days.h"

// True if the ending days through this period look right, or if the user says they do. Refuses a day that was never
// entered.
bool CheckEndingDays(TermType through, const EndingDayNumbers&);
