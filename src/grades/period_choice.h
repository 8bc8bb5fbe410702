#pragma once
// Window: the choice of a grading period in a dialog. It begins with the workstation's last choice.
#include "grades/chosen_period.h"
#include "reports/grading_period.h"

class PeriodChoice {
 public:
  explicit PeriodChoice(const PeriodItems&);  // call it after opening the dialog
  bool Accept(ItemId hit);                    // true: the user has chosen another period
  TermType Confirm() const;                   // for OK: the next dialog begins with it

 private:
  PeriodItems items_;
  ChosenPeriod chosen_;
};
