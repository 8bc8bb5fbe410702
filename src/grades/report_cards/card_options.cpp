#include "grades/report_cards/card_options.h"

#include "grades/report_cards/ending_days.h"
#include "session/preferences.h"

PeriodAndStudents PeriodAndStudents::remembered() {
  PeriodAndStudents choice{Preferences.MarkingSystem, Preferences.GradingPeriod, {}};
  if (!IsGradingPeriod(choice.term())) choice.gradingPeriod = 1;
  if (!IsGradingPeriod(choice.term())) choice.markingSystem = 1;
  return choice;
}

void PeriodAndStudents::remember() const {
  Preferences.MarkingSystem = static_cast<std::int16_t>(markingSystem);
  Preferences.GradingPeriod = static_cast<std::int16_t>(gradingPeriod);
}

ReportCardOptions ReportCardOptions::remembered() {
  return {PeriodAndStudents::remembered(),
          {.cumGpa = Preferences.ReportCardGpaCum != 0,
           .termGpa = Preferences.ReportCardGpaTerm != 0,
           .yearGpa = Preferences.ReportCardGpaYear != 0,
           .classRank = Preferences.ReportCardClassRank != 0,
           .honorRoll = Preferences.ReportCardHonorRoll != 0},
          {},
          {}};
}

void ReportCardOptions::remember() const {
  PeriodAndStudents::remember();
  Preferences.ReportCardGpaCum = shows.cumGpa;
  Preferences.ReportCardGpaTerm = shows.termGpa;
  Preferences.ReportCardGpaYear = shows.yearGpa;
  Preferences.ReportCardClassRank = shows.classRank;
  Preferences.ReportCardHonorRoll = shows.honorRoll;
}
