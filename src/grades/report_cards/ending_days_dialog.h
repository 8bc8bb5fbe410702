#pragma once
// Window: Confirm Ending Days.
#include "grades/report_cards/ending_days.h"

// True when the ending days through this period look right, or when the user says that they are. One that was never
// entered is refused.
bool CheckEndingDays(TermType through, const EndingDayNumbers&);
