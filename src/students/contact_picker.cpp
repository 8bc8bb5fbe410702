#include "students/contact_picker.h"

#include <algorithm>
#include <cctype>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "platform/text.h"
#include "students/student_picker.h"

namespace {
constexpr ItemId label = 2501, find = 1101, listItem = 2601;

std::string shown(const ContactName& c) { return Fmt("%s, %s", c.LastName.c_str(), c.FirstName.c_str()); }

void findContact(RowList<ContactName>& list) {
  const std::string typed = DlgItem_GetText(find);
  if (typed.empty()) return;
  if (!std::isalpha(static_cast<unsigned char>(typed[0]))) return Sound_Beep(), DlgItem_SelectText(find);
  const auto& contacts = list.Rows();
  List_SelectRow(list, Name_Find(
                           static_cast<int>(contacts.size()),
                           [&](int n) { return ContactNameKey(contacts[static_cast<std::size_t>(n)]); }, typed));
}

// `row` is remembered from one time to the next. `typed` answers true when the hit was a way of finding a row.
bool choose(Dialog dialog, CellList& list, int& row, const std::function<bool(ItemId)>& typed) {
  DlgItem_SelectText(find);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (typed(hit)) continue;
    if (hit == listItem) DlgItem_SetTextNoFocus(find, "");
    if (hit == Cancel) return false;
    if (hit == OK) return row = std::max(List_FirstSelected(list), 0), true;
  }
}
}  // namespace

std::optional<std::vector<ContactName>> LoadContactNames() {
  SqlErrorList e;
  std::vector<ContactName> names;
  if (SqlSucceeded(SqlGetFamRefNumsByName_Contacts(e, names))) return names;
  DisplaySqlError("An error occurred reading Contacts data.", e);
  return {};
}

std::string ContactNameKey(const ContactName& contact) { return Str_UpperCopy(shown(contact)); }

bool SelectAContactDialog(std::string_view name, std::uint32_t& famRefNum) {
  static int row = 0;
  auto contacts = LoadContactNames();
  if (!contacts) return false;
  const DlgScope dialog(282);
  RowList<ContactName> list(listItem, {{"", 0, Align::Left, shown}}, {.doubleClick = OK});
  list.Show(std::move(*contacts));
  List_SetNone(list, "No contacts");
  List_SelectRow(list, std::min(row, List_CountRows(list) - 1));
  DlgItem_SetText(find, name);
  findContact(list);
  NumberPicker_Keys(find);
  const auto typed = [&](ItemId hit) {
    if (NumberPicker_Step(list, find, hit)) return true;
    if (hit != find || Dlg_Event().what != DlgEvent::Changed) return false;
    return findContact(list), true;
  };
  if (!choose(dialog, list, row, typed)) return false;
  famRefNum = list.Selected() ? list.Selected()->FamRefNum : 0;
  return true;
}

bool SelectAStudentDialog(int& recordNumber) {
  static int row = 0;
  const DlgScope dialog(282);
  Win_SetTitle(dialog, "Select A Student");
  DlgItem_SetText(label, "Student &Name:");
  CellList list = StudentPicker_FillAllGrades(listItem, find, {.doubleClick = OK});
  List_SelectRow(list, std::min(row, List_CountRows(list) - 1));
  if (!choose(dialog, list, row, [&](ItemId hit) { return StudentPicker_TypeAhead(list, find, hit); })) return false;
  recordNumber = StudentPicker_Selected(list);
  return true;
}
