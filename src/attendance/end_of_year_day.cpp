#include "attendance/end_of_year_day.h"

namespace {
constexpr int noDayEntry = 1;
int entryOf(int day) { return day < EarliestEndOfYearDay ? noDayEntry : noDayEntry + 1 + day - EarliestEndOfYearDay; }
int dayOf(int entry) { return entry <= noDayEntry ? 0 : EarliestEndOfYearDay + entry - noDayEntry - 1; }
}  // namespace

void FillEndOfYearDayCombo(ItemId item) {
  Combo_Clear(item);
  for (int entry = noDayEntry; entry <= entryOf(SchoolDayCount); ++entry) Combo_Append(item, Fmt("%-3d", dayOf(entry)));
}

Field<SchoolDataRecord> Field_EndOfYearDay(ItemId item, ItemId date, const SchoolCalendar& calendar) {
  FillEndOfYearDayCombo(item);
  return {.item = item,
          .show =
              [=, &calendar](const SchoolDataRecord& data) {
                Combo_SetSelection(item, entryOf(data.YearCapture));
                SetDayNameItemText(dayOf(entryOf(data.YearCapture)), date, calendar);
              },
          .take =
              [=, &calendar](SchoolDataRecord& data) {
                data.YearCapture = static_cast<std::uint8_t>(dayOf(Combo_GetSelection(item)));
                SetDayNameItemText(data.YearCapture, date, calendar);
                return true;
              }};
}

void SetDayNameItemText(int day, ItemId item, const SchoolCalendar& calendar, std::string_view prefix) {
  constexpr int weekdayLetters = 3;
  const bool isSchoolDay = day >= 1 && day <= SchoolDayCount;
  DlgItem_SetTextNoFocus(item, day == 0      ? ""
                               : isSchoolDay ? std::string(prefix) + calendar.shown(day, weekdayLetters)
                                             : "????????????");
}
