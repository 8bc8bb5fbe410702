#include "staff/teachers/teachers_rooms_window.h"

#include <algorithm>

#include "platform/choice_list.h"
#include "platform/fields.h"
#include "platform/lists.h"
#include "session/draft.h"
#include "session/popup_lists.h"
#include "session/preferences.h"
#include "staff/numbered_names.h"
#include "staff/teachers/teacher_prints.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace staff {
namespace {
constexpr int form = 152, sizeSlot = 11;
constexpr ItemId teacherList = 2601, roomList = 2602, numberCaption = 2501, numberLabel = 2502, passwordCaption = 2505,
                 nameField = 1105, passwordView = 2503, fileFolderLabel = 2504, teacherIdField = 1112, siteField = 1115,
                 readOnlyMark = 2702;
constexpr ItemId saveButton = 1062, printDemographic = 1063, printNames = 1064, printPasswords = 1065;
enum : ItemId { previousSlot = 501, nextSlot, toName, toFree, previousNamed, nextNamed };  // hits from keys

struct Slot : TeacherLogin, TeacherDemographic {  // a teacher or a room
  bool isRoom = false;
  int number = 0;
  FixedText<16> name;
  FixedText<50> email;
  FixedText<18> formerLastName;
  std::int16_t site = 0;
  bool operator==(const Slot&) const = default;
};

Slot teacherOf(const TeacherRoomTables& tables, int n) {
  return {tables.TeacherLogins[n], tables.TeacherDemographics[n],   false, n, tables.TeacherNames[n],
          tables.TeacherEmails[n], tables.TeacherFormerLastNames[n]};
}
Slot roomOf(const TeacherRoomTables& tables, int n) {
  return {{}, {}, true, n, tables.RoomNames[n], {}, {}, tables.RoomSites[n]};
}

void put(TeacherRoomTables& tables, const Slot& slot) {
  const int n = slot.number;
  if (slot.isRoom) {
    tables.RoomNames[n] = slot.name;
    tables.RoomSites[n] = slot.site;
    return;
  }
  tables.TeacherNames[n] = slot.name;
  tables.TeacherLogins[n] = slot;
  tables.TeacherDemographics[n] = slot;
  tables.TeacherEmails[n] = slot.email;
  tables.TeacherFormerLastNames[n] = slot.formerLastName;
}

Right rightToEdit() {  // the first of these that the user has; any one is enough
  constexpr std::array rights{Right::Attendance, Right::Schedules, Right::Grades, Right::PeriodAttendance};
  const auto found = std::ranges::find_if(rights, MayChange);
  return found == rights.end() ? rights.front() : *found;
}

Field<Slot> teacherId() {
  DlgItem_LimitText(teacherIdField, 10);
  return Field_NumberOrBlank(teacherIdField, &Slot::TeacherID, {1, 1'999'999'999},
                             "Teacher ID must be between 0 and 1999999999.");
}

Field<Slot> site() {
  Field<Slot> field = Field_Number(siteField, &Slot::site, 0, 999, "Site Number must be between 0 and 999.");
  field.show = [](const Slot& slot) { FieldText_Show(siteField, slot.site > 0 ? Fmt("%03d", slot.site) : "", 3); };
  return std::move(field).when([](const Slot& slot) { return slot.isRoom && StateSelector == Minnesota; });
}

Field<Slot> password() {
  constexpr ItemId item = 1109;
  Field<Slot> field = Field_Text(item, &Slot::Password);
  if (!MayChangePasswords()) field.show = [](const Slot&) {};
  return std::move(field).when([](const Slot& slot) { return !slot.isRoom && MayChangePasswords(); });
}

std::vector<Field<Slot>> slotFields() {
  std::vector<Field<Slot>> fields{Field_Text(1106, &Slot::LastName),
                                  Field_Text(1114, &Slot::formerLastName),
                                  Field_Text(1107, &Slot::FirstName),
                                  Field_Text(1108, &Slot::Username),
                                  Field_Text(1110, &Slot::email),
                                  Field_Text(1111, &Slot::FileFolder, StateSelector == Iowa ? 7 : 10),
                                  teacherId(),
                                  Field_Choice(2701, &Slot::SortOrder, {"1", "2", "3", "4", "5", "6"}, 0),
                                  Field_Not(1001, &Slot::Active)};
  for (Field<Slot>& ofTeachers : fields) ofTeachers.shown = [](const Slot& slot) { return !slot.isRoom; };
  fields.insert(fields.end(), {Field_Text(nameField, &Slot::name), password(), site()});
  return fields;
}

bool isNamed(const Slot& slot) { return !Str_RemoveBlanks(slot.name).empty() || !slot.LastName.empty(); }

using SlotOf = Slot (*)(const TeacherRoomTables&, int);

// The next number after `number` without a name, otherwise the first. 0, which is nobody or no room: there is none.
int nextFree(const TeacherRoomTables& tables, SlotOf slotOf, int number) {
  for (int by = 1; by < Slots; ++by)
    if (const int next = (number + by) % Slots; next != 0 && !isNamed(slotOf(tables, next))) return next;
  return 0;
}

// Typing right away adds a name and changes none. The number comes after all others, as a former teacher's still has
// classes and a login.
int whereToBegin(const TeacherRoomTables& tables, SlotOf slotOf) {
  if (!MayChange(rightToEdit())) return 1;
  int last = Slots - 1;
  while (last > 0 && !isNamed(slotOf(tables, last))) --last;
  return nextFree(tables, slotOf, last);
}

bool defaultTeacherIds(TeacherRoomTables& tables) {  // true: at least one was set
  const TeacherRoomTables before = tables;
  for (const int number : AllSlots()) {
    TeacherDemographic& teacher = tables.TeacherDemographics[number];
    if (!teacher.isInactive() && teacher.TeacherID == 0 && isNamed(teacherOf(tables, number)))
      teacher.TeacherID = number;
  }
  return tables != before;
}

TeacherRoomTables joined(const TeacherRoomTables& latest, const TeacherRoomTables& stored, const TeacherRoomTables& now,
                         Overlap& both) {
  TeacherRoomTables joined = latest;
  for (const int number : AllSlots())
    for (const auto slotOf : {teacherOf, roomOf})  // each as a whole, so that nobody gets another's login
      put(joined, JoinNamed(slotOf(latest, number).name.str(), both, [&](Overlap& here) {
            return JoinValue(slotOf(latest, number), slotOf(stored, number), slotOf(now, number), here);
          }));
  return joined;
}

class TeachersAndRooms {
 public:
  explicit TeachersAndRooms(Draft<TeacherRoomTables>& staff) : staff_(staff) {
    staff.showAccess(readOnlyMark);
    teachers_.Show(AllSlots());
    rooms_.Show(AllSlots());
    Dlg_MapKey(Key::Up, previousSlot, nameField);
    Dlg_MapKey(Key::Down, nextSlot, nameField);
    Dlg_MapKey(Key::Return, toFree, nameField);
    Dlg_MapKey(Key::PageUp, previousNamed);
    Dlg_MapKey(Key::PageDown, nextNamed);
    for (const ItemId list : {teacherList, roomList}) Dlg_MapKey(Key::Return, toName, list);
    if (StateSelector != Wisconsin)  // the form has Wisconsin's caption, the longest
      DlgItem_SetTextNoFocus(fileFolderLabel, StateSelector == Nebraska ? "NDE STAFF ID" : "File Folder Number");
    DlgItem_Show(printPasswords, MayShowPasswords());
  }

  void run() {
    if (staff_.held() && defaultTeacherIds(staff_.now))
      WarningBox(
          "At least one teacher's ID was defaulted to their QEL teacher number.  Please click Save to store these "
          "values.");
    show(teacherOf(staff_.now, whereToBegin(staff_.now, teacherOf)));
    List_SelectRow(rooms_, whereToBegin(staff_.now, roomOf));
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    List_ScrollToTop(rooms_);
    DlgItem_SelectText(nameField);
    do {
      DlgItem_Enable(saveButton, isChanged());
      List_SetSelect(slot_.isRoom ? teachers_ : rooms_, -1, false);  // the arrow keys still begin at its row
      if (List_FirstSelected(shownList()) != slot_.number) List_SelectRow(shownList(), slot_.number);
    } while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    const std::optional<int> beside = ledTo(hit);  // first, as a new name sorts the list anew
    if (!takeEdits(hit)) return Then::Stay;
    if (hit == teacherList && teachers_.Selected()) goTo(teacherOf(staff_.now, *teachers_.Selected()));
    if (hit == roomList && rooms_.Selected()) goTo(roomOf(staff_.now, *rooms_.Selected()));
    if (hit == toName && DlgItem_WithFocus() == (slot_.isRoom ? teacherList : roomList))  // Alt and a letter led there
      show(slot_.isRoom ? teacherOf(staff_.now, List_FramedRow(teachers_))
                        : roomOf(staff_.now, List_FramedRow(rooms_)));
    if (hit == toName) DlgItem_SelectText(nameField);
    if (beside) goOn(*beside);
    if (hit == toFree) stepToFree();
    if (hit == printNames) PrintNamesAndRooms(staff_.now);
    if (hit == printPasswords) PrintPasswords(staff_.now);
    if (hit == printDemographic) PrintDemographicData(staff_.now);
    if (hit == saveButton) save();
    if (hit != OK) return Then::Stay;
    return AskSaveChanges(isChanged(), [this] { return save(); }) == Leaving::Stay ? Then::Stay : Then::Close;
  }

  SlotOf slotOf() const { return slot_.isRoom ? roomOf : teacherOf; }
  bool isFree(int number) const { return !isNamed(slotOf()(staff_.now, number)); }

  bool takeEdits(ItemId hit) {
    const Slot before = slot_;
    const bool accepted = fields_.Accept(hit, slot_), wasFree = isFree(slot_.number);
    put(staff_.now, slot_);
    if (isChanged() && !staff_.take()) {
      if (wasFree && !isFree(slot_.number)) slot_.number = nextFree(staff_.now, slotOf(), slot_.number);
      showAll();
      return false;
    }
    if (slot_.name != before.name) shownList().Show(AllSlots());
    return accepted;
  }

  RowList<int>& shownList() { return slot_.isRoom ? rooms_ : teachers_; }
  bool isChanged() const { return fields_.IsTyping() || staff_.changed(); }

  void show(const Slot& slot) {
    slot_ = slot;
    fields_.Replace(slot_);
    DlgItem_SetTextNoFocus(numberLabel, std::to_string(slot.number));
    DlgItem_SetTextNoFocus(passwordView, PasswordText(slot.Password));
    for (const ItemId item : {passwordCaption, passwordView}) DlgItem_Show(item, !slot.isRoom && !MayChangePasswords());
    for (const ItemId item : {numberCaption, numberLabel, printDemographic}) DlgItem_Show(item, !slot.isRoom);
  }

  void showAll() {
    teachers_.Show(AllSlots());
    rooms_.Show(AllSlots());
    show(slotOf()(staff_.now, slot_.number));
  }

  void goTo(const Slot& slot) {
    show(slot);
    if (Dlg_Event().what == DlgEvent::Hit) DlgItem_SelectText(nameField);  // the arrow keys stay in their list
  }

  std::optional<int> ledTo(ItemId hit) {
    switch (hit) {
      case previousSlot: return List_RowBeside(shownList(), slot_.number, -1);
      case nextSlot: return List_RowBeside(shownList(), slot_.number, 1);
      case previousNamed: return namedBeside(slot_.number, -1);
      case nextNamed: return namedBeside(slot_.number, 1);
      default: return {};
    }
  }

  int namedBeside(int number, int by) {  // the one shown: there is none
    const int next = List_RowBeside(shownList(), number, by);
    if (next == number) return slot_.number;
    return isFree(next) ? namedBeside(next, by) : next;
  }

  void goOn(int number) {
    show(slotOf()(staff_.now, number));
    DlgItem_SelectText(DlgItem_WithFocus());
  }

  void stepToFree() {  // typing next renames nobody
    const bool isCorrected = isNamed(slotOf()(staff_.stored(), slot_.number));
    const int next = nextFree(staff_.now, slotOf(), slot_.number);
    if (next == 0) return;
    goOn(next);
    if (!isCorrected) return;
    List_SetSelect(shownList(), -1, false);
    List_SetSelect(shownList(), slot_.number, true);  // without scrolling: the user may be about to click a row
  }

  bool save() {
    const bool saved = staff_.save();
    showAll();
    return saved;
  }

  Draft<TeacherRoomTables>& staff_;
  DlgScope dialog_{form};
  RowList<int> teachers_{teacherList, NumberedNameColumns(staff_.now.TeacherNames)};
  RowList<int> rooms_{roomList, NumberedNameColumns(staff_.now.RoomNames)};
  Fields<Slot> fields_{slotFields()};
  Slot slot_;
};
}  // namespace
}  // namespace staff

void EditTeachersAndRooms() {
  const auto read = [](bool) -> std::optional<TeacherRoomTables> {
    if (!LoadAllTeachersAndRooms()) return {};
    return *CurrentAdminInfo;
  };
  const auto write = [](const TeacherRoomTables& tables, auto&) {
    if (!SaveTeachersAndRooms(tables)) return false;
    RebuildTeacherAndRoomPopups();
    return true;
  };
  Draft<TeacherRoomTables> staff({.what = "the teachers and rooms",
                                  .right = staff::rightToEdit(),
                                  .tables = {&names::SysInfo_Teachers, &names::SysInfo_Rooms},
                                  .read = read,
                                  .write = write,
                                  .join = staff::joined});
  if (staff.openToChange()) staff::TeachersAndRooms(staff).run();
}
