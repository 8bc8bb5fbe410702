#include "grades/report_cards/period_and_students.h"

#include "platform/dialogs.h"

PeriodAndStudentsItems::PeriodAndStudentsItems(const PeriodItems& period, const WhichItems& which,
                                               PeriodAndStudents& choice)
    : period_(period), choice_(choice), which_(which, choice.students) {
  GradingPeriod_Show(period, choice.markingSystem, choice.gradingPeriod);
  which_.SelectField();
}

bool PeriodAndStudentsItems::Accept(ItemId hit) {
  if (hit != period_.firstRadio) which_.Accept(hit);  // it has the number that a fifth kind of selection would have
  return GradingPeriod_Accept(period_, hit, choice_.markingSystem, choice_.gradingPeriod);
}
