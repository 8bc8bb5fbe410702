#include "lists/windows/status_date_dialog.h"

#include "platform/fields.h"
#include "session/session.h"

namespace {
constexpr ItemId dateItem = 1101;

Typed ParseSchoolYearDate(std::string& text) {
  const int year = CurrentSchoolYear;
  Seconds1904 date = 0;
  return Date_FromField(text, {.year = year, .blank = false, .rollOver = true, .first = year, .last = year + 1}, date);
}

Field<std::string> dateField() {
  return {.item = dateItem,
          .show = [](const std::string& date) { DlgItem_SetTextNoFocus(dateItem, date); },
          .take =
              [](std::string& date) {
                std::string typed = DlgItem_GetText(dateItem);
                if (ParseSchoolYearDate(typed) != Typed::Valid) return false;
                date = typed;
                return true;
              },
          .typed = true,
          .why =
              [] {
                std::string typed = DlgItem_GetText(dateItem);
                const bool otherYear = ParseSchoolYearDate(typed) == Typed::OtherYear;
                return otherYear ? "This date is not valid for the current school year."
                                 : "Enter the date as mm/dd/yy or mm/dd/yyyy.";
              }};
}
}  // namespace

bool EnrollmentHistoryStatusDateDialog(std::string& date) {
  const DlgScope dialog(514);
  std::string asked = date;
  Fields<std::string> fields({dateField()});
  fields.Show(asked);
  DlgItem_SelectText(dateItem);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, asked)) continue;
    if (hit == Cancel) return false;
    if (hit == OK) {
      date = asked;
      return true;
    }
  }
}
