#include "grades/chosen_period.h"

#include "session/preferences.h"

ChosenPeriod ChosenPeriod::remembered(bool withYear) {
  ChosenPeriod chosen{Preferences.MarkingSystem, Preferences.GradingPeriod};
  if (GradingPeriodToTermType(chosen.markingSystem, 1) == Term::None) chosen.markingSystem = 1;
  if (chosen.term() == Term::None || (chosen.term() == Term::Year && !withYear)) chosen.gradingPeriod = 1;
  return chosen;
}

void ChosenPeriod::remember() const {
  Preferences.MarkingSystem = static_cast<std::int16_t>(markingSystem);
  Preferences.GradingPeriod = static_cast<std::int16_t>(gradingPeriod);
}
