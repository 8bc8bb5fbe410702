#include "activities/name_picker.h"

#include <algorithm>
#include <cctype>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"

namespace activities {
namespace {
constexpr int form = 282;
constexpr ItemId findField = 1101, findLabel = 2501, nameList = 2601, upKey = 501, downKey = 502;

// `row` is where the picker opens, and where the user has left it.
template <class Row>
std::optional<Row> pick(const std::vector<Row>& rows, FixedText<35> Row::*name, const char* title, const char* label,
                        int& row) {
  const int count = static_cast<int>(rows.size());
  const DlgScope dialog(form);
  Win_SetTitle(dialog, title);
  DlgItem_SetText(findLabel, label);
  RowList<Row> list(nameList, {{"", 0, Align::Left, [name](const Row& each) { return (each.*name).str(); }}},
                    {.doubleClick = OK});
  List_SetNone(list, "None have been defined");
  list.Show(rows);
  Dlg_MapKey(Key::Up, upKey, findField);
  Dlg_MapKey(Key::Down, downKey, findField);
  if (row >= count) row = 0;
  DlgItem_SelectText(findField);
  Win_Show(dialog);
  for (;;) {
    List_SelectRow(list, count ? row : -1);
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel || (hit == OK && count == 0)) return {};
    if (count == 0) continue;
    const int before = row;
    row = std::clamp(List_FirstSelected(list) + (hit == downKey) - (hit == upKey), 0, count - 1);
    if (hit == OK) return rows[row];
    if (row != before) DlgItem_SetTextNoFocus(findField, "");
    const std::string typed = DlgItem_GetText(findField);
    if (hit != findField || Dlg_Event().what != DlgEvent::Changed || typed.empty()) continue;
    if (std::isalpha(static_cast<unsigned char>(typed[0]))) {
      row = Name_Find(
          count, [&](int n) { return Str_UpperCopy(rows[n].*name); }, typed);
    } else {
      DlgItem_Refuse(findField);
    }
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
