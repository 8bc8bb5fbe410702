#include "staff/teachers/teachers_rooms_window.h"

#include <algorithm>

#include "platform/fields.h"
#include "platform/lists.h"
#include "session/popup_lists.h"
#include "session/preferences.h"
#include "session/record_holder.h"
#include "session/rights.h"
#include "sql/lock_for_editing.h"
#include "sql/save_lock.h"
#include "staff/numbered_names.h"
#include "staff/teachers/teacher_prints.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace staff {
namespace {
constexpr int form = 152, sizeSlot = 11;
constexpr ItemId teacherList = 2601, roomList = 2602, numberCaption = 2501, numberLabel = 2502, passwordCaption = 2505,
                 nameField = 1105, passwordView = 2503, fileFolderLabel = 2504, teacherIdField = 1112, siteField = 1115;
constexpr ItemId saveButton = 1062, printDemographic = 1063, printNames = 1064, printPasswords = 1065;
constexpr ItemId previousSlot = 501, nextSlot = 502, toName = 503;  // hits of keys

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

bool mayEdit() {
  return std::ranges::any_of(std::array{Right::Attendance, Right::Schedules, Right::Grades, Right::PeriodAttendance},
                             MayChange);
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

bool isNamed(const TeacherRoomTables& tables, int teacher) {
  return !Str_RemoveBlanks(tables.TeacherNames[teacher]).empty() ||
         !tables.TeacherDemographics[teacher].LastName.empty();
}

bool defaultTeacherIds(TeacherRoomTables& tables) {  // true: there was one to set
  const TeacherRoomTables before = tables;
  for (const int number : AllSlots()) {
    TeacherDemographic& teacher = tables.TeacherDemographics[number];
    if (!teacher.isInactive() && teacher.TeacherID == 0 && isNamed(tables, number)) teacher.TeacherID = number;
  }
  return tables != before;
}

// Reads them, and keeps other editors out.
bool lockTables() {
  if (!LockForEditing({{names::SysInfo_Teachers, "Teachers"}, {names::SysInfo_Rooms, "Rooms"}})) return false;
  if (LoadAllTeachersAndRooms(true)) return true;
  ReleaseRows();
  return false;
}

TeacherRoomTables joined(const TeacherRoomTables& latest, const TeacherRoomTables& stored, const TeacherRoomTables& now,
                         Overlap& both) {
  TeacherRoomTables joined = latest;
  for (const int number : AllSlots())
    for (const auto slotOf : {teacherOf, roomOf})  // else somebody could get the login of somebody else
      put(joined, JoinValue(slotOf(latest, number), slotOf(stored, number), slotOf(now, number), both));
  return joined;
}

class TeachersAndRooms {
 public:
  explicit TeachersAndRooms(bool isHeld) : isHeld_(isHeld) {
    teachers_.Show(AllSlots());
    rooms_.Show(AllSlots());
    Dlg_MapKey(Key::Up, previousSlot, nameField);
    Dlg_MapKey(Key::Down, nextSlot, nameField);
    for (const ItemId list : {teacherList, roomList}) Dlg_MapKey(Key::Return, toName, list);
    if (StateSelector != Wisconsin)  // whose caption, the longest, stands in the form
      DlgItem_SetTextNoFocus(fileFolderLabel, StateSelector == Nebraska ? "NDE STAFF ID" : "File Folder Number");
    DlgItem_Show(printPasswords, MayShowPasswords());
  }

  void run() {
    if (isHeld_ && defaultTeacherIds(tables_))
      WarningBox(
          "At least one teacher's ID was defaulted to their QEL teacher number.  Please click Save to store these "
          "values.");
    // Number 0 stands for nobody. Who types at once adds a teacher, and renames none.
    int first = 1;
    while (isHeld_ && isNamed(tables_, first) && first + 1 < Slots) ++first;
    show(teacherOf(tables_, first));
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    DlgItem_SelectText(nameField);
    do {
      DlgItem_Enable(saveButton, isChanged());
      List_SelectRow(slot_.isRoom ? teachers_ : rooms_, -1);
      if (RowList<int>& list = slot_.isRoom ? rooms_ : teachers_; List_FirstSelected(list) != slot_.number)
        List_SelectRow(list, slot_.number);
    } while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    if (!takeEdits(hit)) return Then::Stay;
    if (hit == teacherList && teachers_.Selected()) goTo(teacherOf(tables_, *teachers_.Selected()));
    if (hit == roomList && rooms_.Selected()) goTo(roomOf(tables_, *rooms_.Selected()));
    if (hit == toName) DlgItem_SelectText(nameField);
    if (hit == previousSlot || hit == nextSlot) step(hit == nextSlot ? 1 : -1);
    if (hit == printNames) PrintNamesAndRooms(tables_);
    if (hit == printPasswords) PrintPasswords(tables_);
    if (hit == printDemographic) PrintDemographicData(tables_);
    if (hit == saveButton && save()) isHeld_ = lockTables();
    if (hit != OK) return Then::Stay;
    return AskSaveChanges(isChanged(), [this] { return save(); }) == Leaving::Stay ? Then::Stay : Then::Close;
  }

  bool takeEdits(ItemId hit) {
    const Slot before = slot_;
    const bool accepted = fields_.Accept(hit, slot_);
    if (fields_.changed && !isHeld_) {
      show(before);
      mayEdit() ? Alert_ReadOnlyWindow(Right::None, names::SysInfo_Teachers, "the teachers and rooms")
                : Alert_ReadOnlyRights();
      return false;
    }
    put(tables_, slot_);
    if (slot_.name != before.name) (slot_.isRoom ? rooms_ : teachers_).Show(AllSlots());
    return accepted;
  }

  bool isChanged() const { return fields_.changed || tables_ != stored_; }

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
    show(slot_.isRoom ? roomOf(tables_, slot_.number) : teacherOf(tables_, slot_.number));
  }

  void goTo(const Slot& slot) {
    show(slot);
    if (Dlg_Event().what == DlgEvent::Hit) DlgItem_SelectText(nameField);  // the arrow keys stay in their list
  }

  void step(int by) {
    const int number = std::clamp(slot_.number + by, 0, Slots - 1);
    show(slot_.isRoom ? roomOf(tables_, number) : teacherOf(tables_, number));
    DlgItem_SelectText(nameField);
  }

  // Each Save lets go of the rows for a moment, and so does a lost connection.
  bool save() {
    if (!lockTables()) return false;
    const TeacherRoomTables latest = *CurrentAdminInfo;
    if (latest != stored_) {
      const auto join = [&](Overlap& both) { return joined(latest, stored_, tables_, both); };
      tables_ = JoinOrAsk(join, "the teachers and rooms");
      stored_ = latest;
      showAll();
    }
    if (!SaveTeachersAndRooms(tables_) || !CommitEdits()) return false;
    stored_ = tables_;
    fields_.changed = false;
    RebuildTeacherAndRoomPopups();
    return true;
  }

  bool isHeld_;
  DlgScope dialog_{form};
  TeacherRoomTables stored_ = *CurrentAdminInfo, tables_ = stored_;
  RowList<int> teachers_{teacherList, NumberedNameColumns(tables_.TeacherNames)};
  RowList<int> rooms_{roomList, NumberedNameColumns(tables_.RoomNames)};
  Fields<Slot> fields_{slotFields()};
  Slot slot_;
};
}  // namespace
}  // namespace staff

void EditTeachersAndRooms() {
  const bool isHeld = staff::mayEdit() && staff::lockTables();
  if (isHeld || LoadAllTeachersAndRooms()) staff::TeachersAndRooms(isHeld).run();
  ReleaseRows();
}
