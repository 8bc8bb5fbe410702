#include "grades/report_cards/ending_days_dialog.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"

bool CheckEndingDays(TermType through, const EndingDayNumbers& days) {
  constexpr ItemId firstLine = 2501, lastLine = 2506;
  if (EndingDaysArePlausible(days, through)) return true;
  const DlgScope dialog(251);
  ItemId line = firstLine;
  for (const TermType period : GradingPeriodsThrough(through))
    DlgItem_SetText(line++, Fmt("%s Ending Day =  %d", TermNames[period], EndingDayOfTerm(days, period)));
  while (line <= lastLine) DlgItem_Hide(line++);
  return Win_Asks(dialog);
}
