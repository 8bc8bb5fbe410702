#include "students/windows/contact_picker.h"

#include <algorithm>
#include <functional>
#include <unordered_map>
#include <utility>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/draw.h"
#include "platform/find_field.h"
#include "platform/lists.h"
#include "platform/text.h"
#include "sql/queries.h"
#include "students/records/contacts.h"
#include "students/windows/student_picker.h"

namespace {
constexpr ItemId label = 2501, find = 1101, listItem = 2601;

// The list follows these keys while the focus stays in the name field.
struct Step {
  int key;
  ItemId hit;
  int rows;
};
constexpr int page = 15;
constexpr Step steps[] = {{Key::Up, 91, -1},   {Key::Left, 91, -1},      {Key::Down, 92, 1},
                          {Key::Right, 92, 1}, {Key::PageUp, 93, -page}, {Key::PageDown, 94, page}};

void select(CellList& list, int row) { List_SelectRow(list, std::min(std::max(row, 0), List_CountRows(list) - 1)); }

// After a click in the list or one of its keys, the typed name no longer says where the user is.
void follow(CellList& list, ItemId hit) {
  const int before = List_FirstSelected(list);
  if (const auto step = std::ranges::find(steps, hit, &Step::hit); step != std::end(steps)) {
    select(list, before + step->rows);
    if (List_FirstSelected(list) != before) DlgItem_SetTextNoFocus(find, "");
    FindField_SetNamed(find, true);
  } else if (hit == listItem) {
    if (before < 0) select(list, 0);
    DlgItem_SetTextNoFocus(find, "");
    if (Dlg_Event().what != DlgEvent::KeyPress) DlgItem_SelectText(find);
  }
}

// Tells people of the same name apart. If it fails, the names have to do.
std::unordered_map<std::uint32_t, std::string> readAddresses() {
  std::unordered_map<std::uint32_t, std::string> addresses;
  SqlErrorList ignored;
  SqlDefaultConnection.rows(ignored, "SELECT FamRefNum,Address FROM " + SqlName(names::Contacts), {},
                            [&](auto row) { addresses[static_cast<std::uint32_t>(row[0].i)] = row[1].s; });
  return addresses;
}

// `row` is remembered for the next time.
bool choose(Dialog dialog, CellList& list, int& row, const std::function<void()>& typeAhead) {
  NumberPicker_Keys(find, listItem);
  for (const Step& step : steps) Dlg_MapKey(step.key, step.hit, find);
  DlgItem_SelectText(find);
  Win_Show(dialog);
  typeAhead();  // for the name that the field starts with
  for (;;) {
    DlgItem_Enable(OK, List_FirstSelected(list) >= 0 || List_CountRows(list) == 0);
    const ItemId hit = Dlg_Modal();
    if (NamePicker_Settles(list, find, hit, People_NobodyText)) continue;
    if (hit == find && Dlg_Event().what == DlgEvent::Changed) typeAhead();
    follow(list, hit);
    row = List_FirstSelected(list);
    if (hit == Cancel || (hit == OK && NamePicker_IsMeant(find))) return hit == OK;
  }
}
}  // namespace

std::optional<ContactPickerList> LoadContactPickerList() {
  SqlErrorList e;
  ContactPickerList contacts;
  if (SqlSucceeded(SqlGetFamRefNumsByName_Contacts(e, contacts))) return contacts;
  DisplaySqlError("An error occurred reading Contacts data.", e);
  return {};
}

int FindContactPickerRow(const ContactPickerList& contacts, std::uint32_t famRefNum) {
  const auto found = std::ranges::find(contacts, famRefNum, &ContactName::FamRefNum);
  return found == contacts.end() ? 0 : static_cast<int>(found - contacts.begin());
}

std::string ContactNameKey(const ContactName& contact) {
  return Str_UpperCopy(contact.LastName.str() + ", " + contact.FirstName.str());
}

bool SelectAContactDialog(std::string_view name, std::uint32_t& famRefNum) {
  static int row = 0;
  const auto contacts = LoadContactPickerList();
  if (!contacts) return false;
  const DlgScope dialog(282);
  const auto drawRow = [&, addresses = readAddresses()](const CellDraw& cell) {
    constexpr int left = 4, gap = 12;
    const ContactName& contact = (*contacts)[static_cast<std::size_t>(cell.cell.row)];
    const std::string called = Fmt("%s, %s", contact.LastName.c_str(), contact.FirstName.c_str());
    Text_SetFace(Bold);
    Text_Draw(left, 1, called);
    const int after = left + Text_PixelWidth(called) + gap;
    const auto address = addresses.find(contact.FamRefNum);
    Text_SetFace(Plain);
    if (address != addresses.end()) Text_Draw(after, 1, address->second);
  };
  CellList list(listItem, drawRow, {.doubleClick = OK});
  List_AddRows(list, static_cast<int>(contacts->size()));
  List_SetNone(list, "No contacts");
  select(list, row);
  const auto key = [&](int n) { return ContactNameKey((*contacts)[static_cast<std::size_t>(n)]); };
  const auto typeAhead = [&, now = famRefNum]() mutable {
    const std::uint32_t begin = std::exchange(now, 0);
    if (begin) select(list, FindContactPickerRow(*contacts, begin));
    FindField_SetNamed(find, begin || NamePicker_Find(list, key, DlgItem_GetText(find)));
    const int first = List_FirstSelected(list);
    if (first < 0) return;
    select(list, first + page);  // brings others of the same name into view
    select(list, first);
  };
  DlgItem_SetText(find, name);
  if (!choose(dialog, list, row, typeAhead)) return false;
  const std::uint32_t chosen = row < 0 ? 0 : (*contacts)[static_cast<std::size_t>(row)].FamRefNum;
  if (chosen && !ContactIsThere(chosen)) return false;
  famRefNum = chosen;
  return true;
}

bool SelectAStudentDialog(int& recordNumber) {
  static int row = 0;
  const DlgScope dialog(282);
  Win_SetTitle(dialog, "Select A Student");
  DlgItem_SetText(label, "Student Name:");
  CellList list = StudentPicker_FillAllGrades(listItem, 0, {.doubleClick = OK});
  List_SetNone(list, "No students");
  select(list, row);
  if (!choose(dialog, list, row, [&] { StudentPicker_TypeAhead(list, find, find); })) return false;
  recordNumber = StudentPicker_Selected(list);
  return true;
}
