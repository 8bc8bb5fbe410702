#include "scheduling/term_choice.h"

#include "grades/report_cards/ending_days.h"
#include "platform/dialogs.h"
#include "platform/popups.h"
#include "session/preferences.h"
#include "session/school_calendar.h"

namespace {
constexpr int StructureMenu = 5600, TermCount = 3;
}

TermType TermOfToday(TermType family) {
  constexpr int usualYear = 180;  // school days
  const int terms = TermFamilyPeriodCount(family);
  SqlErrorList e;
  EndingDayNumbers endingDays;
  const auto calendar = SchoolCalendar::load(e);
  if (!calendar || !SqlSucceeded(SqlFetchByLineNumber_EndingDays(e, endingDays))) return Term::None;
  const auto isOver = [&](int n) {
    const int end = EndingDayOfTerm(endingDays, TermOfFamily(family, n));
    return calendar->today() > (end == 0 ? usualYear * (n + 1) / terms : end);
  };
  int now = 0;
  while (now + 1 < terms && isOver(now)) ++now;
  return TermOfFamily(family, now);
}

TermChoice TermChoice_Default() {
  TermChoice choice = DefaultTermChoice(Preferences.MarkingSystem, Preferences.GradingPeriod);
  const TermType today = TermOfToday(choice.structure == 1 ? Term::Sem1 : Term::Tri1);
  if (today != Term::None) choice.term = TermOrdinalInFamily(today) + 1;
  return choice;
}

void TermChoice_Show(const TermItems& items, TermChoice& choice) {
  Popup_Show(items.popup, StructureMenu, choice.structure);
  for (int n = 1; n <= TermCount; ++n) {
    const TermType term = TermChoiceToTermType({choice.structure, n});
    const bool offered = term != Term::Year || items.withYear;
    DlgItem_SetText(items.firstRadio + n - 1, TermNames[term]);
    DlgItem_Show(items.firstRadio + n - 1, offered);
    if (!offered && choice.term == n) choice.term = 1;
  }
  Radio_Check(items.firstRadio, choice.term);
}

void TermChoice_Accept(const TermItems& items, ItemId hit, TermChoice& choice) {
  if (hit >= items.firstRadio && hit < items.firstRadio + TermCount) choice.term = hit - items.firstRadio + 1;
  if (hit != items.popup || !Popup_TrackAtItem(hit, choice.structure)) return;
  choice.term = 1;
  TermChoice_Show(items, choice);
}
