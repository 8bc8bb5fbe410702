#include "attendance/daily/edit_attendance_window.h"

#include "attendance/calendar/day_columns.h"
#include "attendance/daily/code_lists.h"
#include "attendance/daily/edited_year.h"
#include "attendance/daily/status_changes.h"
#include "attendance/kept_dates.h"
#include "platform/alerts.h"
#include "platform/fields.h"
#include "platform/list_codes.h"
#include "session/draft.h"
#include "session/preferences.h"
#include "session/read_only.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/navigator.h"

namespace {
using namespace attendance;

constexpr int form = 229, sizeSlot = 0, gradesWithoutAdults = 7800, highestLocation = 99;
enum : ItemId { save = 1061, clear, location = 1101, find, dayList = 2601, scroll = 2800 };
enum : ItemId { name = 2501, leftOut, gradeText, number, locationLabel, readOnly = 2508 };
enum : ItemId { wholeDayMark = 2703, halvesMark, gradeChoice };
enum : ItemId { returned = 561, toDays };  // hits of keys

Draft<EditedYear>::Kind kindOf(int recordNumber) {
  const auto lock = [=](SqlErrorList& e) {
    AttendanceRec locked;
    return SqlFetchOneStudentAttendance(e, locked, true, StuRefNumOf(recordNumber));
  };
  const auto read = [=](bool) {
    AttendanceRec record;
    const Access access = ReadAttendanceRecord(recordNumber, false, record);
    return access == Access::Failed ? std::nullopt : std::optional<EditedYear>(record);
  };
  const auto write = [=](const EditedYear& now, const EditedYear& latest) {
    SqlErrorList e;
    return SqlSucceededOrTold(ChangeAttendanceRecord(e, recordNumber, latest.former, now.record()), e, "");
  };
  const auto join = [](const EditedYear& latest, const EditedYear& stored, const EditedYear& now, Overlap& both) {
    return JoinParts(latest, stored, now, both, &EditedYear::days, &EditedYear::lastLocation);
  };
  return {.what = "this student's attendance",
          .right = Right::Attendance,
          .tables = {&names::Attendance},
          .key = recordNumber,
          .row = lock,
          .read = read,
          .write = write,
          .join = join};
}

// Several days of one student: day, Return, code, Return.
class EditAttendance {
 public:
  explicit EditAttendance(const SchoolCalendar& calendar)
      : calendar_(calendar),
        days_(dayList, columns()),
        students_({.leave = [this] { return leave(OnProblems::Inform); },
                   .preview =
                       [](int recordNumber) {
                         showHead(recordNumber);
                         ReadOnly_Show(readOnly, "");
                       },
                   .show = [this](int recordNumber) { return load(recordNumber); }},
                  gradeChoice, gradesWithoutAdults, find, scroll) {
    StatusChanges_Begin();
    Dlg_MapKey(Key::Down, toDays, find);
    for (const ItemId list :
         std::initializer_list<ItemId>{dayList, CodeLists::WholeDay, CodeLists::Morning, CodeLists::Afternoon})
      Dlg_MapKey(Key::Return, returned, list);
    List_NameBy(days_, 1);
  }

  void run() {
    if (!students_.Start()) return;
    days_.Show(allDayIndexes());
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    List_SelectRow(days_, day_);
    DlgItem_SelectText(find);
    do {
      DlgItem_Enable(save, fields_.changed || student_->changed());
      CodeLists::MapTab(isDue_ ? 0 : returned);
    } while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  std::vector<ListColumn<int>> columns() const {
    std::vector<ListColumn<int>> columns = dayColumns("Day", calendar_, Undated::Blank);
    for (const auto& [title, half] : {std::pair{"AM", &Halves::am}, {"PM", &Halves::pm}})
      columns.push_back({title, 6, Align::Left, [this, half](int day) {
                           const Mark mark = halvesOf(student_->now.days[day].code).*half;
                           return mark == Pres ? "." : markText(mark);
                         }});
    for (const ChangeKind& kind : changeKinds())
      columns.push_back({std::string(kind.word) + " code", 8, Align::Left,
                         [this, &kind](int day) { return kind.text(student_->now.days[day]); }});
    return columns;
  }

  Then accept(ItemId hit) {
    if (!fields_.Accept(hit, student_->now) || !take()) return Then::Stay;
    if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    if (const std::optional<ChosenMark> code = codes_.Accept(hit)) takeCode(*code);
    switch (hit) {
      case OK: return leave(OnProblems::Ask) ? Then::Close : Then::Stay;
      case save: saveAndStay(); break;
      case clear: clearYear(); break;
      case dayList: chooseDay(); break;
      case toDays: goToDays(); break;
      case returned:
        if (!isDue_) goToDays();
        if (isDue_ && !CodeLists::HaveCursor()) DlgItem_SelectText(CodeLists::WholeDay);
        break;
    }
    if (StatusChanges_Accept(hit, student_->now.days[day_]) && take()) DlgItem_Redraw(dayList);
    return Then::Stay;
  }

  // Editing

  bool take() {  // false: shows what is stored, and the user knows why
    const bool isTaken = !student_->changed() || student_->take();
    if (!isTaken) showYear();
    return isTaken;
  }

  void goToDays() {
    List_LeadOn(days_, false);
    DlgItem_SelectText(dayList);
  }

  void chooseDay() {
    if (Dlg_Event().what == DlgEvent::Entered) return DlgItem_SelectText(CodeLists::WholeDay);
    if (!days_.Selected()) return List_SelectRow(days_, day_);
    List_LeadOn(days_, !Dlg_Event().byKey);  // after a click, a digit is the day's code; otherwise another day
    isDue_ = true;
    day_ = *days_.Selected();
    showDay();
  }

  void takeCode(const ChosenMark& code) {
    if (!code.mark) {
      showDay();
      return refuseCode(code);
    }
    EditedYear& year = student_->now;
    year.mark(day_, CodeLists::Chosen(halvesOf(year.days[day_].code), code.list, *code.mark));
    if (!take()) return;
    isDue_ = false;
    showYear();
    if (code.typed.empty()) goToDays();
  }

  void clearYear() {
    if (student_->take() && Alert_Question(Alert::ClearAttendance) == Answer::Yes) student_->now = {};
    showYear();
  }

  // Showing

  static void showHead(int recordNumber) {
    const StudentSummaryRecord& student = MemoryList[recordNumber];
    DlgItem_SetTextNoFocus(number, std::to_string(student.StudentID));
    DlgItem_SetTextNoFocus(name, FormatStudentName_LastFirstM(student));
    DlgItem_SetTextNoFocus(gradeText, GradeLevelText(student));
    DlgItem_SetTextNoFocus(leftOut, student.IsLeftOutOfAttendance ? "*Not Included in Attendance" : " ");
  }

  void showYear() {
    fields_.Replace(student_->now);
    days_.Show(allDayIndexes());
    List_SelectRow(days_, day_);
    showDay();
  }

  void showDay() {
    codes_.Show(halvesOf(student_->now.days[day_].code));
    showChanges();
  }

  void showChanges() {
    StatusChanges_Show(student_->now.days[day_]);
    for (const ItemId item : {ItemId{location}, ItemId{locationLabel}})
      DlgItem_Show(item, isMemberDay(student_->now.days.front().code));
  }

  // Reading and writing

  bool load(int recordNumber) {
    student_.emplace(kindOf(recordNumber));
    if (!student_->open()) return false;
    student_->showAccess(readOnly);
    showHead(recordNumber);
    day_ = 0;
    isDue_ = false;
    showYear();
    const EditedYear& year = student_->now;
    for (int day = 0; day < SchoolDayCount; ++day)
      for (const ChangeKind& kind : changeKinds()) {
        if (kind.isValid(year.days[day])) continue;
        day_ = day;
        showYear();
        WarningBox(Fmt("The %s Code '%d' for day #%d is not valid.  You should correct it.", kind.word,
                       *(year.days[day].*kind.code), day + 1));
      }
    return true;
  }

  bool store(OnProblems how) {
    std::vector<int> changed;
    for (int day = 0; day < SchoolDayCount; ++day)
      if (student_->now.days[day].code != student_->stored().days[day].code) changed.push_back(day + 1);
    if (!StatusChanges_Check(student_->now, how) || !KeepsDates(calendar_, changed)) return false;
    const bool isStored = student_->save();
    showYear();
    return isStored;
  }

  void saveAndStay() {
    if (store(OnProblems::Inform) && student_->open()) showYear();  // codes without a change have moved
    isDue_ = false;
    DlgItem_SelectText(find);
  }

  bool leave(OnProblems how) {  // false: the student stays
    const std::string name = FormatStudentName_LastFirst(MemoryList[students_.Student()]);
    if (AskSaveChanges(student_->changed(), [&] { return store(how); }, {.whose = name}) == Leaving::Stay) return false;
    student_->revert();
    if (day_ != 0 && DlgItem_WithFocus() != location) DlgItem_SelectText(find);  // the next student begins with day 1
    return true;
  }

  const SchoolCalendar& calendar_;
  DlgScope dialog_{form};
  std::optional<Draft<EditedYear>> student_;
  int day_ = 0;         // the selected one, from 0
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
