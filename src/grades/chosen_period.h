#pragma once
// A grading period as dialogs ask for it. The workstation remembers the one that was chosen last.
#include "session/terms.h"

struct ChosenPeriod {
  int markingSystem = 1, gradingPeriod = 1;

  static ChosenPeriod remembered(bool withYear = false);  // always one that the dialog offers
  void remember() const;
  TermType term() const { return GradingPeriodToTermType(markingSystem, gradingPeriod); }
};
