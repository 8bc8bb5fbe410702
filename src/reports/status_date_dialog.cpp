#include "reports/status_date_dialog.h"

#include "platform/fields.h"
#include "session/session.h"

bool EnrollmentHistoryStatusDateDialog(std::string& text) {
  struct Asked {
    Seconds1904 date = 0;
    bool operator==(const Asked&) const = default;
  } asked;
  const DateRule rule{.year = CurrentSchoolYear,
                      .blank = false,
                      .rollOver = true,
                      .first = CurrentSchoolYear,
                      .last = CurrentSchoolYear + 1};
  Field<Asked> field = Field_Date(1101, &Asked::date, rule, "", "This date is not valid for the current school year.");
  field.noStartAt = 1;
  Date_FromField(text, rule, asked.date);

  const DlgScope dialog(514);
  Fields<Asked> fields({std::move(field)});
  fields.Show(asked);
  DlgItem_SelectText(1101);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, asked)) continue;
    if (hit == Cancel) return false;
    if (hit == OK) return text = Date_ToText(asked.date), true;
  }
}
