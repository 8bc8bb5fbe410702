#pragma once
// Window: the part of a dialog where the user chooses a grading period: how the year is divided, and six radio buttons.
#include "platform/basics.h"

struct PeriodItems {
  ItemId popup, firstRadio;
  bool withYear = false;  // the whole year follows the semesters
};
void GradingPeriod_Show(const PeriodItems&, int system, int period);
// Call for every hit of the dialog. True: the user has chosen another period, perhaps the first one of another system.
bool GradingPeriod_Accept(const PeriodItems&, ItemId hit, int& system, int& period);
