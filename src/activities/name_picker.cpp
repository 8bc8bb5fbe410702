#include "activities/name_picker.h"

#include <algorithm>

#include "platform/dialogs.h"
#include "platform/find_field.h"
#include "platform/lists.h"
#include "students/windows/student_picker.h"

namespace activities {
namespace {
constexpr int form = 282;
constexpr ItemId findField = 1101, findLabel = 2501, nameList = 2601;

// `row` is where the picker opens, and where the user has left it.
template <class Row>
std::optional<Row> pick(const std::vector<Row>& rows, FixedText<35> Row::*name, const char* title, const char* label,
                        int& row) {
  const DlgScope dialog(form);
  Win_SetTitle(dialog, title);
  DlgItem_SetText(findLabel, label);
  RowList<Row> list(nameList, {{"", 0, Align::Left, [name](const Row& each) { return (each.*name).str(); }}},
                    {.doubleClick = OK});
  List_SetNone(list, "None have been defined");
  list.Show(rows);
  NumberPicker_Keys(findField, nameList);
  List_SelectRow(list, std::min(row, static_cast<int>(rows.size()) - 1));
  DlgItem_SelectText(findField);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(OK, rows.empty() || list.Selected());
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel || (hit == OK && rows.empty())) return {};
    if (NumberPicker_Step(list, findField, hit) || NamePicker_Settles(list, findField, hit)) continue;
    if (hit == nameList) DlgItem_SetTextNoFocus(findField, "");
    if (hit == findField && Dlg_Event().what == DlgEvent::Changed)
      FindField_SetNamed(findField,
                         NamePicker_Find(
                             list, [&](int n) { return Str_UpperCopy(rows[n].*name); }, DlgItem_GetText(findField)));
    row = std::max(List_FirstSelected(list), 0);
    if (hit == OK) return rows[row];
  }
}
}  // namespace

std::optional<ActivityDef> SelectActivityDialog(const std::vector<ActivityDef>& activities) {
  static int row = 0;
  return pick(activities, &ActivityDef::ActivityName, "Select An Activity", "Activity Name:", row);
}

std::optional<CommendationDef> SelectCommendationDialog(const std::vector<CommendationDef>& commendations) {
  static int row = 0;
  return pick(commendations, &CommendationDef::CommendationName, "Select A Special Commendation", "Special Name:", row);
}
}  // namespace activities
