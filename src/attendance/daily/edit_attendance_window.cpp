#include "attendance/daily/edit_attendance_window.h"

#include "attendance/calendar/day_columns.h"
#include "attendance/daily/code_lists.h"
#include "attendance/daily/edited_year.h"
#include "attendance/daily/held_attendance.h"
#include "attendance/daily/status_changes.h"
#include "platform/alerts.h"
#include "platform/fields.h"
#include "platform/list_codes.h"
#include "session/preferences.h"
#include "session/record_access.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/navigator.h"

namespace {
using namespace attendance;

constexpr int form = 229, sizeSlot = 0, gradesWithoutAdults = 7800, highestLocation = 99;
enum : ItemId { save = 1061, clear, location = 1101, find, dayList = 2601, scroll = 2800 };
enum : ItemId { name = 2501, leftOut, gradeText, number, locationLabel, readOnly = 2508 };
enum : ItemId { wholeDayMark = 2703, halvesMark, gradeChoice };
enum : ItemId { returned = 561, toDays, holderHasLeft };  // hits of keys, and of no item

// Several days of one student: day, Return, code, Return.
class EditAttendance {
 public:
  explicit EditAttendance(const SchoolCalendar& calendar)
      : held_(calendar),
        days_(dayList, columns(calendar)),
        students_({.leave = [this] { return leave(OnProblems::Inform); },
                   .preview =
                       [this](int recordNumber) {
                         showHead(recordNumber);
                         access_.clear();
                       },
                   .show = [this](int recordNumber) { return load(recordNumber); }},
                  gradeChoice, gradesWithoutAdults, find, scroll) {
    StatusChanges_Begin();
    days_.Show(allDayIndexes());
    Dlg_MapKey(Key::Down, toDays, find);
    for (const ItemId list :
         std::initializer_list<ItemId>{dayList, CodeLists::WholeDay, CodeLists::Morning, CodeLists::Afternoon})
      Dlg_MapKey(Key::Return, returned, list);
    List_NameBy(days_, 1);
  }

  void run() {
    if (!students_.Start()) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    List_SelectRow(days_, day_);
    DlgItem_SelectText(find);
    do {
      DlgItem_Enable(save, changed_);
      CodeLists::MapTab(isDue_ ? 0 : returned);
    } while (accept(Dlg_Modal([this] { return access_.pause() ? holderHasLeft : 0; })) == Then::Stay);
  }

 private:
  std::vector<ListColumn<int>> columns(const SchoolCalendar& calendar) {
    std::vector<ListColumn<int>> columns = dayColumns("Day", calendar, Undated::Blank);
    for (const auto& [title, half] : {std::pair{"AM", &Halves::am}, {"PM", &Halves::pm}})
      columns.push_back({title, 6, Align::Left, [this, half](int day) {
                           const Mark mark = halvesOf(year_.days[day].code).*half;
                           return mark == Pres ? "." : markText(mark);
                         }});
    for (const ChangeKind& kind : changeKinds())
      columns.push_back({std::string(kind.word) + " code", 8, Align::Left,
                         [this, &kind](int day) { return kind.text(year_.days[day]); }});
    return columns;
  }

  Then accept(ItemId hit) {
    if (hit == holderHasLeft)
      return changed_ || access_.follow([this] { return lookAgain(); }) ? Then::Stay : Then::Close;
    if (!fields_.Accept(hit, year_)) return Then::Stay;
    if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    if (const std::optional<ChosenMark> code = codes_.Accept(hit)) takeCode(*code);
    switch (hit) {
      case OK: return leave(OnProblems::Ask) ? Then::Close : Then::Stay;
      case save: return saveAndStay();
      case clear: clearYear(); break;
      case dayList: chooseDay(); break;
      case location:
        if (Dlg_Event().what == DlgEvent::Changed) edited();
        break;
      case toDays: goToDays(); break;
      case returned:
        if (!isDue_) goToDays();
        if (isDue_ && !CodeLists::HaveCursor()) DlgItem_SelectText(CodeLists::WholeDay);
        break;
    }
    if (StatusChanges_Accept(hit, year_.days[day_])) edited();
    return Then::Stay;
  }

  // Editing

  bool mayEdit() {
    if (isReadOnly_) access_.refuse();
    return !isReadOnly_;
  }

  void edited() {
    DlgItem_Redraw(dayList);
    changed_ |= mayEdit();
  }

  void goToDays() {
    List_LeadOn(days_, false);
    DlgItem_SelectText(dayList);
  }

  void chooseDay() {
    if (Dlg_Event().what == DlgEvent::Entered) return DlgItem_SelectText(CodeLists::WholeDay);
    if (!days_.Selected()) return List_SelectRow(days_, day_);
    if (!mayEdit()) return List_SelectRow(days_, -1);
    List_LeadOn(days_, !Dlg_Event().byKey);  // behind a click a digit is the day's code, else another day
    isDue_ = true;
    day_ = *days_.Selected();
    showDay();
  }

  void takeCode(const ChosenMark& code) {
    if (!mayEdit()) return showDay();
    if (!code.mark) {
      showDay();
      return refuseCode(code);
    }
    isDue_ = false;
    year_.mark(day_, CodeLists::Chosen(halvesOf(year_.days[day_].code), code.list, *code.mark));
    showDay();
    List_SelectRow(days_, day_);
    edited();
    if (code.typed.empty()) goToDays();
  }

  void clearYear() {
    if (!mayEdit() || Alert_Question(Alert::ClearAttendance) != Answer::Yes) return;
    year_ = {};
    showYear();
    edited();
  }

  // Showing

  static void showHead(int recordNumber) {
    const StudentSummaryRecord& student = MemoryList[recordNumber];
    DlgItem_SetTextNoFocus(number, std::to_string(student.StudentID));
    DlgItem_SetTextNoFocus(name, FormatStudentName_LastFirstM(student));
    DlgItem_SetTextNoFocus(gradeText, GradeLevelText(student));
    DlgItem_SetTextNoFocus(leftOut, student.IncludeInAttendance ? "*Not Included in Attendance" : " ");
  }

  void showAccess() {
    if (isReadOnly_)
      access_.show(false, names::Attendance, held_.recordNumber());
    else
      access_.showFree([this] { return changed_ || held_.isAsStored(); });
  }

  void showYear() {
    showAccess();
    fields_.Replace(year_);
    DlgItem_Redraw(dayList);
    List_SelectRow(days_, day_);
    showDay();
  }

  void showDay() {
    codes_.Show(halvesOf(year_.days[day_].code));
    showChanges();
  }

  void showChanges() {
    StatusChanges_Show(year_.days[day_]);
    for (const ItemId item : {ItemId{location}, ItemId{locationLabel}})
      DlgItem_Show(item, isMemberDay(year_.days.front().code));
  }

  // Reading and writing

  // He is locked only while he is saved, so that nobody else has to wait for somebody who looks.
  bool look(int recordNumber) {
    if (!held_.read(recordNumber)) return false;
    isReadOnly_ = !held_.locked();
    held_.release();
    return true;
  }

  bool load(int recordNumber) {
    if (!look(recordNumber)) return false;
    showHead(recordNumber);
    day_ = 0;
    editStored();
    for (int day = 0; day < SchoolDayCount; ++day)
      for (const ChangeKind& kind : changeKinds()) {
        if (kind.isValid(year_.days[day])) continue;
        day_ = day;
        showYear();
        WarningBox(Fmt("The %s Code '%d' for day #%d is not valid.  You should correct it.", kind.word,
                       *(year_.days[day].*kind.code), day + 1));
      }
    return true;
  }

  void editStored() {
    original_ = held_.stored();
    year_ = EditedYear(original_);
    changed_ = false;
    isDue_ = false;
    showYear();
  }

  bool store(OnProblems how) {
    if (!hold()) return false;
    const bool isStored = StatusChanges_Check(year_, how) && held_.write(year_.record());
    held_.release();
    return isStored;
  }

  bool hold() {  // with what another desk has stored meanwhile, perhaps also while the user was asked about that
    while (held_.ensureLocked()) {
      if (held_.stored() == original_) return true;
      joinLatest();
    }
    return false;
  }

  void joinLatest() {
    HolderNote note;  // the question may stay open
    note.put(names::Attendance, held_.recordNumber());
    const auto join = [this](Overlap& both) { return year_.joinedWith(original_, held_.stored(), both); };
    year_ = JoinOrAsk(join, "this student's attendance");
    original_ = held_.stored();
    showYear();
  }

  Then showAgain() {
    if (!look(held_.recordNumber())) return Then::Close;
    editStored();
    return Then::Stay;
  }

  bool lookAgain() {  // the days stay where the user reads them
    if (!look(held_.recordNumber())) return false;
    if (held_.stored() != original_)
      editStored();
    else
      showAccess();
    return true;
  }

  Then saveAndStay() {
    if (changed_ && store(OnProblems::Inform) && showAgain() == Then::Close) return Then::Close;
    DlgItem_SelectText(find);
    return Then::Stay;
  }

  bool leave(OnProblems how) {  // false: the student stays
    const SaveQuestion question{.canCancel = how == OnProblems::Ask};
    if (AskSaveChanges(
            changed_, [&] { return store(how); }, question) == Leaving::Stay)
      return false;
    changed_ = false;
    return true;
  }

  DlgScope dialog_{form};
  RecordAccess access_{{readOnly, Right::Attendance, "this student", "attendance", true}};
  HeldAttendance held_;
  AttendanceRec original_;  // as it was when the editing began
  EditedYear year_;
  int day_ = 0;  // the selected one, from 0
  bool changed_ = false;
  bool isReadOnly_ = true;
  bool isDue_ = false;  // the selected day's code
  RowList<int> days_;
  CodeLists codes_{wholeDayMark, halvesMark, Nonm};
  Fields<EditedYear> fields_{{Field_PutBack(Field_Number(location, &EditedYear::lastLocation, 0, highestLocation))}};
  StudentNavigator students_;
};
}  // namespace

void EditAttendanceWin_Open() {
  if (const std::optional<SchoolCalendar> calendar = SchoolCalendar::load()) EditAttendance(*calendar).run();
}
