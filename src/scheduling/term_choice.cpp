#include "scheduling/term_choice.h"

#include "grades/report_cards/ending_days.h"
#include "platform/dialogs.h"
#include "platform/popups.h"
#include "session/preferences.h"
#include "session/school_calendar.h"

namespace {
constexpr int StructureMenu = 5600, TermCount = 3;
}

TermChoice TermChoice_Default() {
  constexpr int usualYear = 180;  // school days
  TermChoice choice = DefaultTermChoice(Preferences.MarkingSystem, Preferences.GradingPeriod);
  SqlErrorList e;
  EndingDayNumbers endingDays;
  const auto calendar = SchoolCalendar::load(e);
  if (!calendar || !SqlSucceeded(SqlFetchByLineNumber_EndingDays(e, endingDays))) return choice;
  const int today = calendar->today(), terms = choice.structure == 1 ? 2 : 3;
  const auto isOver = [&] {
    const int end = EndingDayOfTerm(endingDays, TermChoiceToTermType(choice));
    return today > (end == 0 ? usualYear * choice.term / terms : end);
  };
  for (choice.term = 1; choice.term < terms && isOver();) ++choice.term;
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
