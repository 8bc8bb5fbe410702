#pragma once
// Window: the grading period of a dialog that opens on the one that the workstation chose last.
#include "grades/chosen_period.h"
#include "reports/grading_period.h"

class PeriodChoice {
 public:
  explicit PeriodChoice(const PeriodItems&);  // after the dialog was opened
  bool Accept(ItemId hit);                    // true: the user has chosen another period
  TermType Confirm() const;                   // for OK: the next dialog opens on it

 private:
  PeriodItems items_;
  ChosenPeriod chosen_;
};
