#pragma once
// Window: the part of a dialog where the user chooses a grading period: how the year is divided, and six radio buttons.
#include "platform/basics.h"

struct PeriodItems {
  ItemId popup, firstRadio;
  bool withYear = false;  // after the semesters stands the whole year
};
void GradingPeriod_Show(const PeriodItems&, int system, int period);
// For every hit of the dialog. True: the user has chosen another period, perhaps the first one of another system.
bool GradingPeriod_Accept(const PeriodItems&, ItemId hit, int& system, int& period);
