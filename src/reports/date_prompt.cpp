#include "reports/date_prompt.h"

#include "platform/fields.h"

namespace {
constexpr int form = 338;
constexpr ItemId textItem = 2501, dateField = 1101;

struct Choice {
  Seconds1904 date = 0;
  bool operator==(const Choice&) const = default;
};
}  // namespace

std::optional<Seconds1904> PromptDate(const DatePrompt& prompt, Seconds1904 preset) {
  const DlgScope dialog(form);
  const DateTimeFields day = Date_SecondsToRecord(preset ? preset : Date_Now());
  Choice choice{Date_RecordToSeconds({day.year, day.month, day.day})};
  DateRule rule = prompt.rule;
  rule.blank = false;
  Fields<Choice> fields({Field_Date(dateField, &Choice::date, rule, prompt.refused, prompt.otherYear)});
  fields.Show(choice);
  Win_SetTitle(dialog, prompt.title);
  DlgItem_SetText(textItem, prompt.text);
  DlgItem_SelectText(dateField);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (fields.Accept(hit, choice) && hit == OK) return choice.date;
  }
}
