#include "attendance/daily/edit_attendance_window.h"

#include "attendance/calendar/day_columns.h"
#include "attendance/daily/code_lists.h"
#include "attendance/daily/edited_year.h"
#include "attendance/daily/held_attendance.h"
#include "attendance/daily/status_changes.h"
#include "attendance/day_fields.h"
#include "attendance/typed_codes.h"
#include "session/preferences.h"
#include "session/record_access.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/navigator.h"
#include "students/student_values.h"

namespace {
using namespace attendance;

constexpr int form = 229, sizeSlot = 0, gradesWithoutAdults = 7800, highestLocation = 99;
enum : ItemId { save = 1061, clear, location = 1101, find, dayList = 2601, scroll = 2800 };
enum : ItemId { name = 2501, leftOut, gradeText, number, locationLabel, readOnly = 2508 };
enum : ItemId { wholeDayMark = 2703, halvesMark, gradeChoice };
enum : ItemId { returned = 561, tabbed, takenBack, toDays, hasPaused, holderHasLeft };  // hits of keys, and of no item
constexpr ItemId dayDigit = 700;                                                        // plus the digit

class EditAttendance {
 public:
  explicit EditAttendance(const SchoolCalendar& calendar)
      : calendar_(calendar),
        held_(calendar),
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
    for (int digit = 0; digit < 10; ++digit) Dlg_MapKey('0' + digit, dayDigit + digit, dayList);
  }

  void run() {
    if (!students_.Start()) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    List_SelectRow(days_, day_);
    DlgItem_SelectText(find);
    do {
      DlgItem_Enable(save, changed_);
      Dlg_MapKey(Key::Tab, typing_.TakesTab() || !typedDay_.empty() ? tabbed : 0, dayList);
      Dlg_MapKey(Key::Backspace, digits().empty() && !isCodedLast() ? 0 : takenBack, dayList);
    } while (accept(Dlg_Modal([this] { return idle(); })) == Then::Stay);
  }

 private:
  ItemId idle() {
    if (access_.pause()) return holderHasLeft;
    constexpr int pausesUntilNextDay = 4;  // two seconds: as in Find, what is typed next is another one
    return ++pauses_ == pausesUntilNextDay ? hasPaused : 0;
  }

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
    if (hit >= dayDigit && hit < dayDigit + 10) return typeDay(typedDay_ + static_cast<char>('0' + hit - dayDigit));
    if (hit == takenBack && !digits().empty()) return typeDay(digits().substr(0, digits().size() - 1));
    pausedDay_ = hit == hasPaused ? typedDay_ : "";
    const int clicked = hit == dayList ? List_FirstSelected(days_) : -1;
    if (!endTyping() || hit == hasPaused) return Then::Stay;
    if (clicked >= 0) List_SelectRow(days_, clicked);
    if (!fields_.Accept(hit, year_)) return Then::Stay;
    if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    if (Dlg_Event().what == DlgEvent::Entered) return Then::Stay;
    switch (hit) {
      case OK: return leave(OnProblems::Ask) ? Then::Close : Then::Stay;
      case save: return saveAndStay();
      case clear: clearYear(); break;
      case dayList:
        chooseDay();
        typing_.Name();
        break;
      case location:
        if (Dlg_Event().what == DlgEvent::Changed) edited();
        break;
      case toDays: DlgItem_SelectText(dayList); break;
      case returned: CodeLists::GoTo(typing_.Return(), dayList); break;
      case tabbed: CodeLists::GoTo(typing_.Tab(), dayList); break;
      case takenBack:  // the next code takes its place
        typing_.Name();
        coded_.isTakenBack = true;
        DlgItem_SelectText(coded_.list);
        break;
    }
    if (const std::optional<CodeLists::TypedCode> key = codes_.Typed(hit)) typeCode(*key);
    if (const std::optional<CodeLists::Choice> choice = codes_.Accept(hit)) {
      typing_.Choose(hit == CodeLists::Morning);
      coded_ = {hit, day_, year_.days[day_], changed_};
      takeCode(choice->day);
      if (!choice->byArrow) DlgItem_SelectText(dayList);  // where the next day is typed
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

  void chooseDay() {
    if (!days_.Selected()) return List_SelectRow(days_, day_);
    if (!mayEdit()) return List_SelectRow(days_, -1);
    day_ = *days_.Selected();
    showDay();
  }

  void takeCode(Halves code) {
    if (!mayEdit()) return showDay();
    year_.mark(day_, code);
    showChanges();
    List_SelectRow(days_, day_);
    edited();
  }

  void typeCode(const CodeLists::TypedCode& typed) {
    if (!mayEdit()) return;
    typing_.Type(typed.key, typed.mark.has_value(), typed.list == CodeLists::Morning);
    if (!std::exchange(coded_.isTakenBack, false) || coded_.list != typed.list || coded_.day != day_)
      coded_ = {typed.list, day_, year_.days[day_], changed_};
    if (typed.mark) takeCode(codes_.Choose(typed.list, *typed.mark));
    DlgItem_SelectText(dayList);
    pauses_ = 0;
  }

  const std::string& digits() const { return typedDay_.empty() ? pausedDay_ : typedDay_; }  // that Backspace takes back
  bool isCodedLast() const { return coded_.list != 0 && coded_.day == day_; }

  Then typeDay(const std::string& typed) {
    typedDay_ = typed;
    pausedDay_.clear();
    pauses_ = 0;
    const bool isBack = typed.empty() && coded_.list != 0;  // where the last code was typed
    if (const int day = isBack ? coded_.day + 1 : Num_FromText(typed); day >= 1 && day <= SchoolDayCount) {
      List_SelectRow(days_, day - 1);
      chooseDay();
    }
    if (isReadOnly_) typedDay_.clear();  // he has been told
    return Then::Stay;
  }

  // What was typed has ended, and shows what its first key was. False: the user has been told that it is nothing.
  bool endTyping() {
    using Meaning = TypedCodes::Meaning;
    const Meaning typed = typing_.End(std::exchange(typedDay_, ""));
    const bool isMark = typed.kind == Meaning::None || typed.kind == Meaning::Code;
    const int day = Num_FromText(typed.number), lastCode = coded_.list == CodeLists::WholeDay ? Nonm : TdyU;
    if (!isMark) {
      day_ = coded_.day;
      year_.days[day_] = coded_.former;
      changed_ = coded_.changed;
    }
    if (typed.kind == Meaning::NoCode) return refuse(coded_.list, typed.key, Fmt("The codes are 0 to %d.", lastCode));
    if (typed.kind == Meaning::Doubtful)
      return refuse(dayList, typed.number,
                    Fmt("It may be the code %s for day %d and then day %s, or another day.  Nothing was taken: type "
                        "the day again, and press Return after its code.",
                        typed.key.c_str(), day_ + 1, typed.number.c_str() + 1));
    if (typed.number.empty()) return true;
    if (const int last = LastDayWithDate(calendar_); day < 1 || day > last)
      return refuse(dayList, typed.number, Fmt("The school days are 1 to %d.", last));
    typing_.Name();
    DlgItem_Redraw(dayList);
    if (isMark && day == day_ + 1) return true;  // shown since its last digit: a click that has ended it holds
    List_SelectRow(days_, day - 1);
    chooseDay();
    return true;
  }

  bool refuse(ItemId place, const std::string& typed, const std::string& why) {
    if (place == dayList) typing_.Forget();  // the day is named again
    showYear();
    DlgItem_SelectText(place);
    WarningBox(Refusal_Text(typed, why));
    return false;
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
    coded_ = {};
    typing_.Forget();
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

  const SchoolCalendar& calendar_;
  DlgScope dialog_{form};
  RecordAccess access_{{readOnly, Right::Attendance, "this student", "attendance", true}};
  HeldAttendance held_;
  AttendanceRec original_;  // as it was when the editing began
  EditedYear year_;
  int day_ = 0;  // the selected one, from 0
  bool changed_ = false;
  bool isReadOnly_ = true;
  std::string typedDay_;   // its digits
  std::string pausedDay_;  // those before a pause, after which the next ones are another day's
  struct Coded {
    ItemId list = 0;
    int day = 0;
    EditedDay former;
    bool changed = false;
    bool isTakenBack = false;  // for another code
  } coded_;                    // by the last code, and what was there before
  int pauses_ = 0;             // since the last key
  TypedCodes typing_{[this](const std::string& typed) { return DayLikelihood(calendar_, typed, coded_.day + 1); }};
  RowList<int> days_;
  CodeLists codes_{wholeDayMark, halvesMark, Nonm};
  Fields<EditedYear> fields_{{Field_PutBack(Field_Number(location, &EditedYear::lastLocation, 0, highestLocation))}};
  StudentNavigator students_;
};
}  // namespace

void EditAttendanceWin_Open() {
  if (const std::optional<SchoolCalendar> calendar = SchoolCalendar::load()) EditAttendance(*calendar).run();
}
