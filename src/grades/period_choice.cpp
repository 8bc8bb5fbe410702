#include "grades/period_choice.h"

#include "session/preferences.h"

PeriodChoice::PeriodChoice(const PeriodItems& items)
    : items_(items), system_(Preferences.MarkingSystem), period_(Preferences.GradingPeriod) {
  if (GradingPeriodToTermType(system_, 1) == Term::None) system_ = 1;
  const TermType term = GradingPeriodToTermType(system_, period_);
  if (term == Term::None || (term == Term::Year && !items.withYear)) period_ = 1;  // another dialog offered it
  GradingPeriod_Show(items_, system_, period_);
}

bool PeriodChoice::Accept(ItemId hit) { return GradingPeriod_Accept(items_, hit, system_, period_); }

TermType PeriodChoice::Confirm() const {
  Preferences.MarkingSystem = static_cast<std::int16_t>(system_);
  Preferences.GradingPeriod = static_cast<std::int16_t>(period_);
  return GradingPeriodToTermType(system_, period_);
}
