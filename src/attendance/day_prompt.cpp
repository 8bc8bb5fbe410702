#include "attendance/day_prompt.h"

#include "attendance/day_fields.h"
#include "session/district_rules.h"
#include "session/session.h"

namespace {
constexpr int form = 143;
constexpr ItemId byGradeItem = 1001, dayItem = 1101, dateItem = 2501;

struct Choice {
  int day = 0;
  bool operator==(const Choice&) const = default;
};
}  // namespace

std::optional<int> PromptDayNumber(Seconds1904 meant) {
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  if (!calendar) return {};
  const DlgScope dialog(form);
  Choice choice{meant ? calendar->onOrBefore(meant) : 0};
  if (!choice.day) choice.day = calendar->today();
  Fields<Choice> fields({Field_Day(dayItem, dateItem, &Choice::day, *calendar, choice.day, Weekday::Whole)});
  fields.Show(choice);
  DlgItem_Hide(byGradeItem);
  DlgItem_SelectText(dayItem);
  Win_SetTitle(dialog, District_IsInNorthDakota() ? "End of Year Date" : "Capture Date");
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (hit == OK && DlgItem_GetText(dayItem).empty())  // no default: a file needs the intended day
      DlgItem_Refuse(dayItem, "Enter the number of the school day.");
    else if (fields.Accept(hit, choice) && hit == OK)
      return choice.day;
  }
}
