#include "grades/report_cards/ending_days_dialog.h"

#include <ranges>

#include "platform/alerts.h"
#include "platform/dialogs.h"

bool CheckEndingDays(TermType through, const EndingDayNumbers& days) {
  constexpr ItemId firstLine = 2501, lastLine = 2506;
  if (EndingDaysArePlausible(days, through)) return true;
  const std::vector<TermType> periods = GradingPeriodsThrough(through);
  for (const TermType period : std::views::reverse(periods))  // the chosen one first: its field is in sight
    if (!EndingDayOfTerm(days, period)) {
      WarningBox(
          Fmt("%s has no last school day yet.  In Report Cards choose %s and enter the day's number at \"%s End:\".",
              TermNames[period], TermNames[period], TermShortNames[period]));
      return false;
    }
  const DlgScope dialog(251);
  ItemId line = firstLine;
  for (const TermType period : periods)
    DlgItem_SetText(line++, Fmt("%s Ending Day =  %d", TermNames[period], EndingDayOfTerm(days, period)));
  while (line <= lastLine) DlgItem_Hide(line++);
  return Win_Asks(dialog);
}
