#include "office/student_data/entry_date_warning.h"

#include <utility>

#include "platform/alerts.h"
#include "session/session.h"

bool WarnOfEntryDates() {
  static bool told = false;
  if (StateSelector != Wisconsin || std::exchange(told, true)) return false;
  const int from = CurrentSchoolYear - 1, to = CurrentSchoolYear;
  WarningBox(
      Fmt("Editing entry dates may affect year-end state reporting for the %02d-%02d school year. Please make "
          "sure you have successfully uploaded a YE file for the %02d-%02d school year before editing entry dates.",
          from, to, from, to));
  return true;
}
