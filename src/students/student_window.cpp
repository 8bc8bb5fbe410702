#include "students/student_window.h"

#include <algorithm>
#include <optional>

#include "platform/draw.h"
#include "platform/lists.h"
#include "platform/main_window.h"
#include "session/login_dialogs.h"
#include "session/preferences.h"
#include "session/record_holder.h"
#include "session/rights.h"
#include "session/school_data.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "state/iowa/preschool.h"
#include "students/custom_data_window.h"
#include "students/custom_fields.h"
#include "students/edit_contacts_window.h"
#include "students/enrollment_history.h"
#include "students/enrollment_history_dialogs.h"
#include "students/navigator.h"
#include "students/removal_list.h"
#include "students/student_contact_box.h"
#include "students/student_fields.h"
#include "students/student_history_lists.h"
#include "students/student_pictures.h"
#include "students/student_printout.h"
#include "students/student_values.h"

namespace {
constexpr ItemId find = 1123, last = 1101, first = 1102, middle = 1117, suffix = 1141, sex = 1109, schoolEntry = 1142,
                 building = 2749, locked = 2704, grades = 2705, bar = 2800, panes = 2301, print = 1061, save = 1062,
                 newStudent = 1063, done = 1064, schedules = 1065, picture = 1066, editContact = 1070,
                 editCustom = 1082, changeRefNumber = 2708, nextPane = 561, previousPane = 562;
constexpr ItemId editSecondary = 1073, editFacts = 1074, editEarly = 1084, editPreschool = 1083, editRemovals = 1071,
                 editHistory = 1072, removals = 2719;
constexpr int EditSchedules = 901, CustomFieldsPane = 9, Adults = 98, AllGrades = 99;

bool showsPictures = false;  // of every student, since the user has asked for one

struct CustomValue {
  std::string name, value;
};
const std::vector<ListColumn<CustomValue>> customColumns = {
    {"Field Name", 32, Align::Right, [](const auto& c) { return c.name; }},
    {"Data Value", 0, Align::Left, [](const auto& c) { return c.value; }}};

class Window {
 public:
  explicit Window(StudentWindow);
  int run();  // the student shown last; 0: nobody

 private:
  bool begin();
  bool show(int recordNumber);
  void showAll();
  void showLists();
  void showCustomFields();
  void showTitle();
  void preview(int recordNumber);
  void drawAccess(const Rect&) const;
  std::string whyReadOnly() const;

  bool accept(ItemId hit);
  bool mayType();
  bool leave();
  bool saveStudent();
  void addStudent();
  void switchPane(int step);
  bool handle(ItemId hit);
  void editLists(ItemId hit);
  bool visit(const std::function<void()>& otherWindow);
  void showPicture();

  bool isChanged() const { return typing_ || IsChanged(student_); }

  DlgScope dialog_{133};
  const NoLockWait whetherOthersHoldHim_;
  const StudentWindow kind_;
  FieldSwitches switches_;
  Fields<StudentRecords> fields_{StudentFields(switches_)};
  ContactBox contacts_;
  std::optional<RowList<NumberedRemoval>> removals_;
  std::optional<RowList<IncidentRecord>> incidents_;
  std::optional<RowList<ProgramFactRecord>> programFacts_;
  std::optional<RowList<EarlyEducationRecord>> earlyEducation_;
  std::optional<RowList<CustomValue>> customFields_;
  std::optional<CustomFieldSet> customSet_;

  EditedStudent student_;
  bool typing_ = false;  // in a field that has not been read yet
  HolderNote note_;      // for others, while the student is locked
  std::string holder_;   // another user, who has the student
  StudentNavigator steps_;
};

Window::Window(StudentWindow kind)
    : kind_(kind),
      steps_({.leave = [this] { return leave(); },
              .preview = [this](int n) { preview(n); },
              .show = [this](int n) { return show(n); }},
             grades, 7801, find, bar) {
  if (StateSelector == 5)
    incidents_.emplace(removals, IncidentColumns);
  else
    removals_.emplace(removals, RemovalColumns, ListHits{.doubleClick = editRemovals});
  if (StateSelector == 6) programFacts_.emplace(2724, ProgramFactColumns);
  if (StateSelector == 1) earlyEducation_.emplace(2771, EarlyEducationColumns);
  if (!Login_IsDistrictLevel()) customFields_.emplace(2752, customColumns);

  DlgItem_SetDrawProc(locked, [this](const Rect& r) { drawAccess(r); });
  Dlg_MapKey(Key::Ctrl + Key::Tab, nextPane);
  Dlg_MapKey(Key::Ctrl + Key::BackTab, previousPane);
  DlgItem_Show(newStudent, kind == StudentWindow::Enter);
  DlgItem_Show(schedules, kind == StudentWindow::Edit);
  DlgItem_Enable(schedules, Main_Allows(EditSchedules));
  DlgItem_Show(changeRefNumber, AdministratorLoggedIn || CurrentAdminInfo->IsSecurityDisabled);
  DlgItem_Show(picture, Preferences.ShowPictureWindow != 0);
  DlgItem_Enable(editRemovals, StateSelector != 5);
  for (const ItemId notYet : {editSecondary, editFacts, editEarly}) DlgItem_Enable(notYet, false);
}

void warnOfEntryDates() {
  static bool told = false;
  if (StateSelector != 5 || std::exchange(told, true)) return;
  const int from = (CurrentSchoolYear - 1) % 100, to = CurrentSchoolYear % 100;
  WarningBox(
      Fmt("Editing entry dates may affect year-end state reporting for the %02d-%02d school year. Please make "
          "sure you have successfully uploaded a YE file for the %02d-%02d school year before editing entry dates.",
          from, to, from, to));
}

// The student

bool Window::show(int recordNumber) {
  auto loaded = LoadStudent(recordNumber);
  if (!loaded) return false;
  student_ = std::move(*loaded);
  if (student_.access == Access::Locked)
    note_.put(names::Students, recordNumber);
  else
    note_.clear();
  const bool heldByOther = student_.access != Access::Locked && MayChange(Right::StudentGeneralData);
  holder_ = heldByOther ? HolderOf(names::Students, recordNumber) : "";
  showAll();
  return true;
}

void Window::showAll() {
  typing_ = false;
  fields_.Replace(student_.now);
  ShowStudentTexts(student_.now);
  contacts_.Show(student_);
  showLists();
  showTitle();
  if (showsPictures && Preferences.ShowPictureWindow) showPicture();
  DlgItem_Redraw(locked);
  DlgItem_Enable(save, isChanged());
}

void Window::showLists() {
  if (removals_) removals_->Show(NumberRemovals(student_.now.removals));
  if (incidents_) incidents_->Show(student_.now.incidents);
  if (programFacts_) programFacts_->Show(student_.now.programFacts);
  if (earlyEducation_) earlyEducation_->Show(student_.now.earlyEducation);
  showCustomFields();
}

void Window::showCustomFields() {  // read when somebody looks at them
  if (!customFields_ || Combo_GetSelection(panes) != CustomFieldsPane) return;
  if (!customSet_) customSet_ = CustomFieldSet::load(false);
  std::vector<std::string> values;
  std::vector<CustomValue> rows;
  if (customSet_ && !student_.isNew() && ReadStudentCustomValues(*customSet_, student_.now.refNum(), values))
    for (int n = 0; n < customSet_->inUse(); ++n)
      rows.push_back({customSet_->field(n).ColumnName.str(), values[static_cast<std::size_t>(n)]});
  customFields_->Show(std::move(rows));
}

void Window::showPicture() {
  Win_ShowPicture(FormatStudentName_LastFirst(student_.now), StudentPicture(student_.now.StudentID));
}

void Window::showTitle() {  // as it is being typed
  const StudentRecords& r = student_.now;
  const std::string grade = GradeLevelText(r);
  const std::string name = DlgItem_GetText(last) + ", " + DlgItem_GetText(first) + " " + DlgItem_GetText(middle) + " " +
                           DlgItem_GetText(suffix);
  Win_SetTitle(dialog_, name + Fmt("    Student#:%d    ", r.StudentID) + (grade == "A" ? "Adult" : "Grade:" + grade));
}

void Window::preview(int recordNumber) {
  const StudentSummaryRecord& s = MemoryList[static_cast<std::size_t>(recordNumber)];
  student_ = {.recordNumber = recordNumber};
  static_cast<StudentSummaryRecord&>(student_.now) = s;
  DlgItem_SetTextNoFocus(last, s.LastName);
  DlgItem_SetTextNoFocus(first, s.FirstName);
  DlgItem_SetTextNoFocus(middle, s.MiddleName);
  DlgItem_SetTextNoFocus(suffix, s.SuffixName);
  showTitle();
}

std::string Window::whyReadOnly() const {
  if (!MayChange(Right::StudentGeneralData)) return "You may not change student data.";
  return (holder_.empty() ? "Another user" : holder_) + " has this student open.";
}

void Window::drawAccess(const Rect& r) const {
  if (student_.access == Access::Locked || student_.recordNumber == 0) return;
  Text_SetFontSet("Arial", 90);
  Text_SetFace(Bold);
  constexpr const char* text = "READ-ONLY";
  Text_Draw(2, 3, text);
  const int after = Text_PixelWidth(text) + 10;
  Text_SetFace(Plain);
  Text_Draw(after, 3, Text_TruncateToWidth(r.width() - after, whyReadOnly()));
}

// What the user does

// A student who could not be locked may be free by now. False: what was typed is gone.
bool Window::mayType() {
  if (student_.access == Access::Locked) return true;
  const StudentRecords shown = student_.stored, typed = student_.now;
  if (!MayChange(Right::StudentGeneralData)) {
    Alert_ReadOnlyRights();
    student_.now = shown;
    showAll();
    return false;
  }
  auto again = LoadStudent(student_.recordNumber);
  if (again && again->access == Access::Locked && again->stored == shown) {
    student_ = std::move(*again);
    student_.now = typed;
    note_.put(names::Students, student_.recordNumber);
    DlgItem_Redraw(locked);
    return true;
  }
  const bool isFree = again && again->access == Access::Locked;
  WarningBox(isFree ? "Another user has changed this student. Please look again, and repeat what you have typed."
                    : "This record is in use. No data available. Try again later.");
  if (again) LeaveStudent(*again);
  show(student_.recordNumber);
  return false;
}

bool Window::accept(ItemId hit) {
  const bool typed = Dlg_Event().what == DlgEvent::Changed && hit != find;
  const StudentRecords before = student_.now;
  const bool accepted = fields_.Accept(hit, student_.now) && contacts_.Accept(hit, student_);
  if (!(student_.now == before)) {
    FollowChanges(before, student_.now);
    fields_.Update(student_.now);
    ShowStudentTexts(student_.now);
  }
  if (typed) typing_ = true;
  if (typed && hit == schoolEntry) warnOfEntryDates();
  if (accepted && !typed && Dlg_Event().what != DlgEvent::Idle) typing_ = false;
  if (isChanged() && !mayType()) return false;
  if (hit == last || hit == first || hit == middle || hit == suffix || student_.now.Grade != before.Grade) showTitle();
  DlgItem_Enable(save, isChanged());
  if (const ItemId date = DateToType(hit, before, student_.now)) DlgItem_SelectText(date);
  return accepted;
}

// Before another student comes, or the window closes. False: the user stays.
bool Window::leave() {
  if (!accept(0)) return false;
  if (isChanged()) {
    Alert_SetParams({"Save changes?\n\n" + FormatStudentName_LastFirst(student_.now)});
    const ItemId answer = Alert_Question(14);
    if (answer == Cancel || (answer == OK && !saveStudent())) return false;
  }
  LeaveStudent(student_);
  return true;
}

bool Window::saveStudent() {
  if (student_.now.Gender != 'M' && student_.now.Gender != 'F') {
    WarningBox("Please enter the sex of this student.");
    DlgItem_SelectText(sex);
    return false;
  }
  const int slot = contacts_.slot();
  if (!SaveStudent(student_)) return false;
  steps_.Follow(student_.recordNumber);
  if (!show(student_.recordNumber)) showAll();
  contacts_.Show(student_, slot);
  return true;
}

void Window::addStudent() {
  note_.clear();
  student_ = NewStudent();
  showAll();
  DlgItem_SelectText(last);
}

void Window::switchPane(int step) {
  const int count = StateSelector == 1 ? 10 : 9;
  Combo_SetSelection(panes, (Combo_GetSelection(panes) - 1 + step + count) % count + 1);
  showCustomFields();
}

// Another window, which shows stored data and may change this student. He is the one shown afterwards, too; true: he
// can't be.
bool Window::visit(const std::function<void()>& otherWindow) {
  const int slot = contacts_.slot(), grade = StudentGradeChoice;
  if (!leave()) return false;
  const int student = student_.recordNumber;
  if (student == 0) return addStudent(), false;
  note_.clear();
  otherWindow();
  StudentGradeChoice = grade;
  if (steps_.GoTo(student) == Navigator::Close) return true;
  contacts_.Show(student_, slot);
  return false;
}

void Window::editLists(ItemId hit) {
  StudentRecords& r = student_.now;
  int entryCode = 0;
  if (!mayType()) return;
  if (hit == editHistory && !student_.isNew()) CheckEnrollmentHistorySequence(student_.recordNumber);
  if (hit == editPreschool  ? EditPreschoolDataDialog(r, r)
      : hit == editRemovals ? EditRemovalsDialog(r.removals, r)
                            : EditEnrollmentHistoryDialog(r.enrollment, r, entryCode)) {
    ShowStudentTexts(r);
    showLists();
  }
  DlgItem_Enable(save, isChanged());
}

bool Window::handle(ItemId hit) {  // true: the window closes
  switch (hit) {
    case done: return leave();
    case save:
      if (isChanged()) saveStudent();
      break;
    case newStudent:
      if (leave()) addStudent();
      break;
    case nextPane: switchPane(1); break;
    case previousPane: switchPane(-1); break;
    case panes: showCustomFields(); break;
    case editPreschool:
    case editRemovals:
    case editHistory: editLists(hit); break;
    case picture:
      showsPictures = true;
      showPicture();
      break;
    case print: return visit([this] { GeneralData_PrintStudent(student_.recordNumber); });
    case editContact:
      return visit(
          [this] { EditContactsWindow(student_.now.Slots[static_cast<std::size_t>(contacts_.slot())].FamRefNum); });
    case editCustom: return visit(EditStudentCustomDataCommand);
    case schedules:
      if (!leave()) break;
      Main_Post(EditSchedules);
      return true;
    case changeRefNumber:
      if (Alert_Question(182) == 1 && AskAdministratorPassword()) {
        switches_.changesRefNumber = true;
        fields_.Update(student_.now);
      }
      break;
  }
  return false;
}

bool Window::begin() {
  if (steps_.Student() == 0) {
    if (!MayChange(Right::StudentGeneralData)) return WarningBox("This building has no students."), false;
    addStudent();
  } else if (steps_.Go(EditStudentPosition) == Navigator::Close) {
    return false;
  }
  Win_Show(dialog_);
  DlgItem_SelectText(student_.isNew() ? last : find);
  return true;
}

int Window::run() {
  for (bool open = begin(); open;) {
    const ItemId hit = Dlg_Modal([this] { return steps_.Idle(); });
    if (hit == building && !Login_IsDistrictLevel()) {
      WarningBox("Please log in at district level to edit a student's QEL Building.");
      DlgItem_SelectText(done);
      continue;
    }
    if (!accept(hit)) continue;
    const Navigator::Did did = steps_.Accept(hit);
    open = did != Navigator::Close && !(did == Navigator::Nothing && handle(hit));
  }
  LeaveStudent(student_);
  return student_.recordNumber;
}

// Other desks have changed students in the meantime. The next window begins with the same one.
void refreshStudents(int recordNumber) {
  if (!RefreshMemoryList()) {
    WarningBox("An internal error occurred.  Please quit and relaunch the application.");
    return;
  }
  if (StudentGradeChoice == Adults) StudentGradeChoice = AllGrades;
  const std::vector<int> students = StuIndex_BuildForGrade(StudentGradeChoice, false);
  const auto it = std::ranges::find(students, recordNumber);
  if (it != students.end()) EditStudentPosition = static_cast<int>(it - students.begin()) + 1;
}
// Iowa. Once is enough: whoever enters or leaves later has the history changed with the attendance.
void updateEntryDates() {
  static std::pair<int, std::int32_t> done;  // school year, building
  const std::pair now{static_cast<int>(CurrentSchoolYear), static_cast<std::int32_t>(LoggedInBuilding())};
  if (done != now && MayChange(Right::StateReporting) && UpdateEnrollmentHistoryEntryDates(false)) done = now;
}
}  // namespace

void EditStudentData_Open(StudentWindow kind) {
  updateEntryDates();
  const bool gradesDiffer = StateSelector == 1 || StateSelector == 4;  // in what a building has settled for them
  if (!LoadAllTeachersAndRooms() || (gradesDiffer && !ReadSysInfoSchoolData())) return;
  refreshStudents(Window(kind).run());
}
