#include "attendance/kept_dates.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/text.h"

bool KeepsDates(const SchoolCalendar& shown, const std::vector<int>& days) {
  constexpr int weekdayLetters = 3;
  if (days.empty()) return true;
  const std::optional<SchoolCalendar> latest = SchoolCalendar::load();
  if (!latest) return false;
  const auto moved = std::ranges::find_if(days, [&](int day) { return latest->date(day) != shown.date(day); });
  if (moved == days.end()) return true;
  WarningBox(
      Fmt("Another user has changed the school calendar.  Day # %d is now %s.  It was %s.\n\nNothing was entered.  "
          "Please close this window, and open it again.",
          *moved, latest->shown(*moved, weekdayLetters).c_str(), shown.shown(*moved, weekdayLetters).c_str()));
  return false;
}
