#include "reports/options.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/fields.h"
#include "session/session.h"

namespace {
constexpr ItemId startField = 1101, endField = 1102;

struct DateRange {
  Seconds1904 start = 0, end = 0;
  bool operator==(const DateRange&) const = default;
};

constexpr Seconds1904 secondsInDay = 86'400;
Seconds1904 midnight(Seconds1904 time) { return time - time % secondsInDay; }

bool complete(const DateRange& range) {
  if (range.start && range.end && range.start <= range.end) return true;
  if (range.start && range.end)
    WarningBox("The start date is later than the end date.  Please reenter the dates.");
  else
    Sound_Beep();
  DlgItem_SelectText(range.start && !range.end ? endField : startField);
  return false;
}
}  // namespace

bool DateRangeDialog(std::string_view title, Seconds1904& start, Seconds1904& end) {
  const DlgScope dlg(402);
  Win_SetTitle(dlg, title);
  const DateRule rule{.year = CurrentSchoolYear, .noYear = NoYear::SpringOrFall, .blank = false};
  Fields<DateRange> fields(
      {Field_Date(startField, &DateRange::start, rule), Field_Date(endField, &DateRange::end, rule)});
  DateRange range{midnight(start), midnight(end)};
  fields.Show(range);
  DlgItem_SelectText(startField);
  Win_Show(dlg);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, range)) continue;
    if (hit == Cancel) return false;
    if (hit != OK || !complete(range)) continue;
    start = range.start;
    end = range.end + secondsInDay - 1;
    return true;
  }
}
