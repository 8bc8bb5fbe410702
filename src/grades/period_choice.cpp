#include "grades/period_choice.h"

PeriodChoice::PeriodChoice(const PeriodItems& items)
    : items_(items), chosen_(ChosenPeriod::remembered(items.withYear)) {
  GradingPeriod_Show(items_, chosen_.markingSystem, chosen_.gradingPeriod);
}

bool PeriodChoice::Accept(ItemId hit) {
  return GradingPeriod_Accept(items_, hit, chosen_.markingSystem, chosen_.gradingPeriod);
}

TermType PeriodChoice::Confirm() const {
  chosen_.remember();
  return chosen_.term();
}
