#pragma once
// Window: the period and student items that the dialogs of report cards, midterm reports and summary labels share.
#include "grades/report_cards/card_options.h"
#include "reports/grading_period.h"
#include "students/windows/which_students.h"

class PeriodAndStudentsItems {
 public:
  PeriodAndStudentsItems(const PeriodItems&, const WhichItems&, PeriodAndStudents&);  // before the dialog is shown
  bool Accept(ItemId hit);                       // for every hit. True: the user has chosen another period
  bool Complete() { return which_.Complete(); }  // for OK. False: the user has to correct something

 private:
  PeriodItems period_;
  PeriodAndStudents& choice_;
  WhichStudents which_;
};
