#pragma once
// The grading period that a dialog asks for. The workstation remembers the last choice.
#include "session/terms.h"

struct ChosenPeriod {
  int markingSystem = 1, gradingPeriod = 1;

  static ChosenPeriod remembered(bool withYear = false);  // always one that the dialog offers
  void remember() const;
  TermType term() const { return GradingPeriodToTermType(markingSystem, gradingPeriod); }
};
