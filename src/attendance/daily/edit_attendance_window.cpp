#include "attendance/daily/edit_attendance_window.h"

#include "attendance/calendar/day_columns.h"
#include "attendance/daily/code_lists.h"
#include "attendance/daily/edited_year.h"
#include "attendance/daily/held_attendance.h"
#include "platform/user_turn.h"
#include "session/codes/code_items.h"
#include "session/codes/entry_codes.h"
#include "session/preferences.h"
#include "session/record_access.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/navigator.h"
#include "students/student_values.h"

namespace {
using namespace attendance;

constexpr int pause = 400;  // milliseconds, after which a list takes a digit for the beginning of another number
constexpr int form = 229, sizeSlot = 0, gradesWithoutAdults = 7800, highestLocation = 99;
enum : ItemId { save = 1061, clear, location = 1101, find, dayList = 2601, scroll = 2800 };
enum : ItemId { name = 2501, leftOut, gradeText, number, locationLabel, readOnly = 2508 };
enum : ItemId { wholeDayMark = 2703, halvesMark, gradeChoice };
enum : ItemId { toCodes = 561, toDays, holderHasLeft, dayDigit = 700 };  // hits of no item; the last one plus the digit

struct ChangeKind {  // entries and withdrawals are edited alike
  const char* word;
  ItemId box, choices;
  const CodeList& (*codes)();
  std::optional<int> EditedDay::*code;
};
constexpr ChangeKind changeKinds[] = {{"Add", 1001, 2701, EntryCode, &EditedDay::entry},
                                      {"Drop", 1002, 2702, WithdrawalCode, &EditedDay::withdrawal}};

enum class OnProblems { Inform, Ask };

bool CheckStatusChanges(const EditedYear& year, OnProblems how) {  // false: the user wants to mend them first
  for (const std::string& problem : year.statusChangeProblems()) {
    Sound_Beep();
    if (how == OnProblems::Inform)
      WarningBox(problem);
    else if (Alert_Question(Alert::EditTheData, {problem}) == Answer::Yes)
      return false;
  }
  return true;
}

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
    for (const ChangeKind& kind : changeKinds) Combo_Fill(kind.choices, kind.codes());
    days_.Show(allDayIndexes());
    Dlg_MapKey(Key::Down, toDays, find);
    Dlg_MapKey(Key::Return, toCodes, dayList);
    for (const ItemId list : {CodeLists::WholeDay, CodeLists::Morning, CodeLists::Afternoon})
      Dlg_MapKey(Key::Return, toDays, list);
  }

  void run() {
    if (!students_.Start()) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    List_SelectRow(days_, day_);
    DlgItem_SelectText(find);
    do {
      DlgItem_Enable(save, changed_);
      mapKeys();
    } while (accept(Dlg_Modal([this] { return idle(); })) == Then::Stay);
  }

 private:
  ItemId idle() {
    if (const ItemId hit = students_.Idle()) return hit;
    return access_.pause() ? holderHasLeft : 0;
  }

  std::vector<ListColumn<int>> columns(const SchoolCalendar& calendar) {
    std::vector<ListColumn<int>> columns = dayColumns("Day", calendar, Undated::Blank);
    for (const auto& [title, half] : {std::pair{"AM", &Halves::am}, {"PM", &Halves::pm}})
      columns.push_back({title, 6, Align::Left, [this, half](int day) {
                           const Mark mark = halvesOf(year_.days[day].code).*half;
                           return mark == Pres ? "." : markText(mark);
                         }});
    for (const ChangeKind& kind : changeKinds)
      columns.push_back({std::string(kind.word) + " code", 8, Align::Left, [this, &kind](int day) -> std::string {
                           const std::optional<int> code = year_.days[day].*kind.code;
                           if (!code) return "";
                           return kind.codes().index(*code) ? kind.codes().text(*code) : Fmt("%d ?", *code);
                         }});
    return columns;
  }

  void mapKeys() {
    CodeLists::MapTab(typing_, toDays);
    Dlg_MapKey(Key::Tab, isEntered_ ? toDays : typedDay_.empty() ? 0 : toCodes, dayList);
    for (int digit = 0; digit < 10; ++digit)
      Dlg_MapKey('0' + digit, isEntered_ || mayBeDay_ || !typedDay_.empty() ? dayDigit + digit : 0, dayList);
  }

  Then accept(ItemId hit) {
    if (hit == holderHasLeft) return changed_ ? Then::Stay : lookAgain();
    const bool isDayDigit = hit >= dayDigit && hit < dayDigit + 10;
    const bool goesOn = mayBeDay_ ? !isDayDigit && hit != toDays : hit == toCodes || codes_.Typed(hit);
    if (!isDayDigit && refuseDoubtfulDay()) return Then::Stay;
    const bool isClick = CodeLists::Owns(hit) || hit == dayList;
    if (goesOn && !isClick && takeAfternoon() && hit == toCodes) return Then::Stay;
    if (goesOn && refuseSecondDigit()) return Then::Stay;
    if (!fields_.Accept(hit, year_)) return Then::Stay;
    if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    if (Dlg_Event().what == DlgEvent::Entered) return Then::Stay;
    if (isDayDigit) return typeDay(std::to_string(hit - dayDigit));
    if (const std::optional<CodeLists::Digit> typed = codes_.Typed(hit);
        typed && (typing_.IsChosen(typed->list) || (typing_.IsReached(typed->list) && !typed->isCode)))
      return beginDay(typed->digit);
    typedDay_.clear();
    if (!CodeLists::Owns(hit)) typing_.Leave();
    if (CodeLists::GoesOn(hit, typing_)) return Then::Stay;
    switch (hit) {
      case OK: return leave(OnProblems::Ask) ? Then::Close : Then::Stay;
      case save: return saveAndStay();
      case clear: clearYear(); break;
      case dayList: chooseDay(); break;
      case location:
        if (Dlg_Event().what == DlgEvent::Changed) edited();
        break;
      case toDays:
        isEntered_ = false;
        DlgItem_SelectText(dayList);
        break;
      case toCodes: DlgItem_SelectText(isEntered_ ? ItemId{dayList} : ItemId{CodeLists::WholeDay}); break;
    }
    const std::optional<CodeLists::Digit> typed = codes_.Typed(hit);
    if (const std::optional<CodeLists::Choice> choice = codes_.Accept(hit))
      takeCode(*choice, typed ? typed->list : hit, typed ? std::string(1, typed->digit) : "");
    for (const ChangeKind& kind : changeKinds)
      if (hit == kind.box || hit == kind.choices) takeChange(kind);
    return Then::Stay;
  }

  // Editing

  bool mayEdit() {
    if (!held_.locked()) access_.refuse();
    return held_.locked();
  }

  void edited() {
    DlgItem_Redraw(dayList);
    if (held_.locked())
      changed_ = true;
    else
      access_.refuse();
  }

  void chooseDay() {
    if (!days_.Selected()) return List_SelectRow(days_, day_);
    if (!mayEdit()) return List_SelectRow(days_, -1);
    day_ = *days_.Selected();
    isEntered_ = false;
    showDay();
  }

  void takeCode(CodeLists::Choice choice, ItemId list, const std::string& digit) {
    if (!mayEdit()) {
      typing_.Leave();  // the next digit is the same code once more, not a day
      return showDay();
    }
    before_ = {year_.days[day_], changed_};
    year_.mark(day_, choice.day);
    showChanges();
    List_SelectRow(days_, day_);
    edited();
    goesBack_ = day_ < codedDay_;
    isEntered_ = !digit.empty() && !typing_.IsReached(list);
    mayBeDay_ = typing_.IsReached(list) && !digit.empty() && digit != "0";
    isMorning_ = list == CodeLists::Morning;
    lastCode_ = isEntered_ || mayBeDay_ ? digit : "";
    codedDay_ = day_;
    typedAt_ = User_TypedAt();
    if (isEntered_)
      DlgItem_SelectText(dayList);
    else
      typing_.Choose(list, digit);
  }

  // The next day, typed after a code. Its digits come here, since the list has not seen the first one.
  Then beginDay(char digit) {
    const bool takesBack = typing_.TakesBack() && User_TypedAt() - typedAt_ < pause;
    const std::string typed = takesBack ? typing_.NumberWith(digit) : std::string(1, digit);
    if (takesBack) {
      withCode_ = {day_, year_.days[day_]};
      std::tie(year_.days[day_], changed_) = before_;
    }
    typing_.Leave();
    mayBeDay_ = false;
    DlgItem_Redraw(dayList);
    DlgItem_SelectText(dayList);
    typedDay_.clear();
    lastCode_.clear();
    return typeDay(typed);
  }

  Then typeDay(const std::string& digits) {
    const std::int64_t now = User_TypedAt();
    const bool beginsAnew = now - std::exchange(typedAt_, now) >= pause && digits != "0";
    if (beginsAnew && !mayBeDay_ && typedDay_.empty()) lastCode_.clear();  // a slip would have come at once
    if (beginsAnew && mayBeDay_ && !typedDay_.empty() && !takeAfternoon() && refuseSecondDigit()) return Then::Stay;
    if (beginsAnew && !typedDay_.empty()) withCode_.reset();
    if (beginsAnew) typedDay_.clear();
    typedDay_ += digits;
    int day = Num_FromText(typedDay_);
    if (const int rest = dayBehindCode(); rest && day > SchoolDayCount) {
      const auto [coded, withCode] = *std::exchange(withCode_, {});
      year_.days[coded] = withCode;
      edited();
      typedDay_.erase(0, 1);
      day = rest;
    }
    if (day == 0 && (takeAfternoon() || ((mayBeDay_ || !lastCode_.empty()) && refuseSecondDigit()))) return Then::Stay;
    if (day < 1 || day > SchoolDayCount) {
      WarningBox(Refusal_Text(std::exchange(typedDay_, ""), Fmt("The school days are 1 to %d.", SchoolDayCount)));
      return Then::Stay;
    }
    List_SelectRow(days_, day - 1);
    chooseDay();
    return Then::Stay;
  }

  // The first digit of the day may have been a code, and only the rest is the day. 0: it was none.
  int dayBehindCode() const {
    if (!withCode_ || typedDay_.size() < 2 || typedDay_[1] == '0') return 0;
    const int day = Num_FromText(typedDay_.substr(1));
    return day <= SchoolDayCount ? day : 0;
  }

  bool refuseDoubtfulDay() {
    const int rest = dayBehindCode();
    const auto withCode = std::exchange(withCode_, {});
    if (!rest || (rest < 10 && rest <= withCode->first + 1)) return false;  // nobody goes back to the first days
    const std::string typed = std::exchange(typedDay_, "");
    day_ = withCode->first;
    showYear();
    DlgItem_SelectText(dayList);
    isEntered_ = true;
    WarningBox(
        Refusal_Text(typed, Fmt("It may be a day, or the code %c for day %d and then day %d.  Neither was taken.",
                                typed[0], day_ + 1, rest)));
    return true;
  }

  // Two codes in a row by Tab are those of a day's halves. In the first days the second may be the next day instead, or
  // the first one, and this its code.
  bool takeAfternoon() {
    const int code = typedDay_.size() == 1 ? Num_FromText(typedDay_) : Nonm;
    if (!mayBeDay_ || !isMorning_ || !held_.locked() || code > TdyU || codedDay_ < TdyU) return false;
    mayBeDay_ = false;
    lastCode_.clear();
    typedDay_.clear();
    day_ = codedDay_;
    year_.mark(day_, {halvesOf(year_.days[day_].code).am, static_cast<Mark>(code)});
    edited();
    showYear();
    DlgItem_SelectText(dayList);
    isEntered_ = true;
    return true;
  }

  // A code that was typed with two digits would lead to one of the first days, and all that follows to wrong ones. So
  // does a day's code when Tab has made one of the day itself.
  bool refuseSecondDigit() {
    const bool isLater = isLaterDay();
    const bool isHalf = std::exchange(mayBeDay_, false);
    const bool isSlip = !lastCode_.empty() && (typedDay_ == lastCode_ || day_ <= codedDay_);
    const bool isSecond = isLater || (typedDay_.size() == 1 && typedDay_ <= "5" && (isHalf || isSlip));
    const std::string code = std::exchange(lastCode_, ""), digit = std::exchange(typedDay_, "");
    if (!isSecond) return false;
    day_ = codedDay_;
    showYear();
    DlgItem_SelectText(dayList);
    isEntered_ = true;
    WarningBox(
        Refusal_Text(isHalf ? digit : code + digit, Fmt("Day %d has the code %s%s. Which is the next day?", day_ + 1,
                                                        code.c_str(), isHalf ? " for half a day" : "")));
    return true;
  }

  // Whoever has left out a code types the next day where it belongs: "112" becomes a 1 and then day 12.
  bool isLaterDay() const {
    if (mayBeDay_ || goesBack_ || lastCode_.empty() || typedDay_.size() != 2 || day_ >= codedDay_) return false;
    const int whole = Num_FromText(lastCode_ + typedDay_);
    return whole > codedDay_ + 1 && calendar_.date(whole);
  }

  void takeChange(const ChangeKind& kind) {
    const bool has = DlgItem_GetCheck(kind.box);
    std::optional<int>& code = year_.days[day_].*kind.code;
    code = has ? std::optional(kind.codes().at(Combo_GetSelection(kind.choices))) : std::nullopt;
    DlgItem_Show(kind.choices, has);
    edited();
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

  void showYear() {
    access_.show(held_.locked(), names::Attendance, held_.recordNumber());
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
    const EditedDay& day = year_.days[day_];
    for (const ChangeKind& kind : changeKinds) {
      const CodeList& codes = kind.codes();
      const int position = day.*kind.code ? codes.index(*(day.*kind.code)) : 0;
      Combo_SetSelection(kind.choices, position ? position : codes.index(codes.standardCode()));
      DlgItem_Show(kind.choices, position != 0);
      DlgItem_SetCheck(kind.box, position != 0);
      DlgItem_Enable(kind.box, isMemberDay(day.code));
    }
    for (const ItemId item : {ItemId{location}, ItemId{locationLabel}})
      DlgItem_Show(item, isMemberDay(year_.days.front().code));
  }

  // Reading and writing

  bool load(int recordNumber) {
    if (!held_.read(recordNumber)) return false;
    showHead(recordNumber);
    day_ = 0;
    editStored();
    for (int day = 0; day < SchoolDayCount; ++day)
      for (const ChangeKind& kind : changeKinds) {
        const std::optional<int> code = year_.days[day].*kind.code;
        if (!code || kind.codes().index(*code)) continue;
        day_ = day;
        showYear();
        WarningBox(
            Fmt("The %s Code '%d' for day #%d is not valid.  You should correct it.", kind.word, *code, day + 1));
      }
    return true;
  }

  void editStored() {
    original_ = held_.stored();
    year_ = EditedYear(original_);
    changed_ = false;
    typing_.Leave();
    typedDay_.clear();
    lastCode_.clear();
    mayBeDay_ = false;
    withCode_.reset();
    codedDay_ = 0;
    showYear();
  }

  bool store(OnProblems how) {
    if (!held_.ensureLocked()) return false;
    takeOver();
    return CheckStatusChanges(year_, how) && held_.write(year_.record());
  }

  void takeOver() {  // what another desk has stored while the connection was lost
    if (held_.stored() == original_) return;
    const auto join = [this](Overlap& both) { return year_.joinedWith(original_, held_.stored(), both); };
    year_ = JoinOrAsk(join, "this student's attendance");
    original_ = held_.stored();
    showYear();
  }

  Then showAgain() {
    if (!held_.read(held_.recordNumber())) return Then::Close;
    editStored();
    return Then::Stay;
  }

  Then lookAgain() {  // while others have the student, the days stay where the user reads them
    if (!held_.read(held_.recordNumber())) return Then::Close;
    if (held_.locked() || held_.stored() != original_)
      editStored();
    else
      access_.show(false, names::Attendance, held_.recordNumber());
    return Then::Stay;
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
  bool isEntered_ = false;  // a code was typed and no day since: a Return or Tab after it leads to no other code
  TypedCodes typing_;
  std::pair<EditedDay, bool> before_;  // the day and `changed_` before the last code
  std::string lastCode_, typedDay_;    // the digit of a code, and those of the day that was typed after it
  bool mayBeDay_ = false;              // that code: it was typed where Tab leads whoever has left one out
  bool isMorning_ = false;             // that code
  int codedDay_ = 0;
  bool goesBack_ = false;                              // that code's day was before the one of the code before it
  std::optional<std::pair<int, EditedDay>> withCode_;  // the day whose code has become the beginning of the next day
  std::int64_t typedAt_ = 0;
  RowList<int> days_;
  CodeLists codes_{wholeDayMark, halvesMark, Nonm};
  Fields<EditedYear> fields_{{Field_PutBack(Field_Number(location, &EditedYear::lastLocation, 0, highestLocation))}};
  StudentNavigator students_;
};
}  // namespace

void EditAttendanceWin_Open() {
  if (const std::optional<SchoolCalendar> calendar = SchoolCalendar::load()) EditAttendance(*calendar).run();
}
