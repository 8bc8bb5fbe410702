#include "grades/report_cards/card_options.h"

#include "session/preferences.h"

ReportCardOptions ReportCardOptions::remembered() {
  return {{ChosenPeriod::remembered()},
          {.cumGpa = Preferences.ReportCardGpaCum != 0,
           .termGpa = Preferences.ReportCardGpaTerm != 0,
           .yearGpa = Preferences.ReportCardGpaYear != 0,
           .classRank = Preferences.ReportCardClassRank != 0,
           .honorRoll = Preferences.ReportCardHonorRoll != 0},
          {},
          {}};
}

void ReportCardOptions::remember() const {
  ChosenPeriod::remember();
  Preferences.ReportCardGpaCum = shows.cumGpa;
  Preferences.ReportCardGpaTerm = shows.termGpa;
  Preferences.ReportCardGpaYear = shows.yearGpa;
  Preferences.ReportCardClassRank = shows.classRank;
  Preferences.ReportCardHonorRoll = shows.honorRoll;
}
