#include "attendance/daily/enter_attendance_window.h"

#include "attendance/daily/code_lists.h"
#include "attendance/daily/day_entries.h"
#include "attendance/daily/held_attendance.h"
#include "attendance/day_fields.h"
#include "attendance/typed_codes.h"
#include "platform/find_field.h"
#include "session/record_access.h"
#include "session/student_index.h"
#include "sql/save_lock.h"
#include "students/student_picker.h"
#include "students/student_values.h"

namespace {
using namespace attendance;

enum : ItemId { find = 1101, dayText = 2501, legend, dayNumber, studentList = 2601, dayList = 2605 };
enum : ItemId { wholeDayMark = 2701, halvesMark, readOnly };
enum : ItemId { returned = 561, tabbed, takenBack, numberEnds, hasPaused, holderHasLeft };  // hits of no item
constexpr const char* severalBeginSo = "several names begin so";  // and a code was typed without a pause

std::optional<int> ChooseAttendanceDay(const SchoolCalendar& calendar) {
  struct Choice {
    int day;
    bool operator==(const Choice&) const = default;
  } choice{calendar.today()};
  constexpr ItemId dayField = 1101;
  const DlgScope dialog(134);
  Fields<Choice> fields({Field_Day(dayField, dayText, &Choice::day, calendar, choice.day)});
  fields.Show(choice);
  Win_Show(dialog);
  DlgItem_SelectText(dayField);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (fields.Accept(hit, choice) && hit == OK) return choice.day;
  }
}

// With what another desk has entered since the day was `shown`. None: only one of both can stand. A code of the whole
// day means both halves, also the one that it leaves as it was.
std::optional<Halves> joinHalves(Halves latest, Halves shown, Halves chosen) {
  Overlap both;
  const Halves joined = JoinParts(latest, shown, chosen, both, &Halves::am, &Halves::pm);
  const bool isWholeDay = chosen.am == chosen.pm;
  return latest == shown || (!isWholeDay && !both.found) ? std::optional(joined) : std::nullopt;
}

// What is typed is read by TypedCodes; here it is shown and written. The code of a whole day is written at once, and
// taken back if it proves to be the beginning of the next number. Those of its halves wait for each other, or a pause.
class EnterAttendance {
 public:
  EnterAttendance(int day, const SchoolCalendar& calendar) : day_(day), held_(calendar) {
    DlgItem_SetTextNoFocus(dayNumber, Fmt("Day # %d", day));
    DlgItem_SetTextNoFocus(dayText, calendar.text(day, static_cast<int>(Weekday::Whole)));
    codes_.TakeLetters();
    CodeLists::TakeDigits(studentList);
    Dlg_MapKey(Key::Return, returned);                   // a typist's Return does not close the window
    Dlg_MapKey(Key::Tab, tabbed, CodeLists::Afternoon);  // nor leads his last Tab to Done
    FindField_Settle(find, numberEnds, studentList);
    List_SetNone(students_, "There are no students.");
    List_SelectRow(students_, 0);
  }

  void run() {
    if (!entries_.load()) return;
    const bool anybody = List_CountRows(students_) > 0;
    for (const ItemId item :
         std::initializer_list<ItemId>{find, CodeLists::WholeDay, CodeLists::Morning, CodeLists::Afternoon})
      DlgItem_Enable(item, anybody);
    if (anybody && followSelection() == Then::Close) return;
    leaveFree();  // nobody has chosen the first student yet
    Win_Show(dialog_);
    entries_.showEnd();
    DlgItem_SelectText(find);
    do {
      Dlg_MapKey(Key::Tab, typing_.TakesTab() ? tabbed : 0, find);
      Dlg_MapKey(Key::Backspace, codedIn_ && DlgItem_GetText(find).empty() ? takenBack : 0, find);
    } while (accept(Dlg_Modal([this] { return idle(); })) == Then::Stay);
    passOverForgotten();
    held_.release();
    entries_.tellWhoWasPassedOver();
  }

 private:
  ItemId idle() {
    constexpr int pausesBetweenLooks = 10, pausesOfAMinute = 120;
    isSeen_ = true;
    if (doubt_ == severalBeginSo) doubt_.clear();
    if (access_.pause()) return holderHasLeft;
    const bool isAway = ++pauses_ % pausesBetweenLooks == 0;  // so that a clicked code waits for nothing
    if (isAway && !pending_) {
      if (held_.locked()) leaveFree();  // whoever is called away has named him, and keeps nobody from him
      if (pauses_ % pausesOfAMinute == 0) StudentPicker_FollowOthers(students_);
      entries_.followOthers();
    }
    return (pending_ && (isTyped_ || isAway)) || (!typing_.IsOpen() && isAnotherSelected()) ? hasPaused : 0;
  }

  Then accept(ItemId hit) {
    if (hit == holderHasLeft) {
      const auto code = [this] { return storedCode(); };
      return pending_ || access_.follow([this] { return lookAgain(); }, code) ? Then::Stay : Then::Close;
    }
    if (hit == hasPaused && settle() == Then::Close) return Then::Close;
    if (hit == hasPaused) return typing_.IsOpen() ? Then::Stay : followSelection();
    if (hit == find && Dlg_Event().what == DlgEvent::Changed) return search();
    const std::string entry = hit == dayList && Dlg_Event().what != DlgEvent::Entered ? entries_.selected() : "";
    const bool isTyped = hit == numberEnds || typing_.IsOpen();
    const TypedCodes::Meaning typed = typing_.End(isTyped ? Str_Trim(DlgItem_GetText(find)) : "");
    if (take(typed, hit == studentList) == Then::Close) return Then::Close;
    if (const std::optional<CodeLists::TypedCode> key = codes_.Typed(hit)) return typeCode(*key);
    if (CodeLists::Owns(hit)) return chooseCode(hit);
    if (hit == takenBack) {  // the next code takes its place
      typing_.Name();
      DlgItem_SelectText(codedIn_);
      return Then::Stay;
    }
    std::optional<TypedCodes::Place> place;
    if (hit == tabbed) place = typing_.Tab();
    if (hit == returned) place = typing_.Return();
    if (place != TypedCodes::Afternoon && settle() == Then::Close) return Then::Close;
    if (place) CodeLists::GoTo(*place, find);
    if (hit == OK) return Then::Close;
    if (hit == studentList && StudentPicker_Selected(students_)) {
      DlgItem_SetTextNoFocus(find, "");
      return name();
    }
    if (!entry.empty()) {  // the next code corrects it
      DlgItem_SetTextNoFocus(find, entry);
      DlgItem_SelectText(studentList);
      return nameTyped(entry, "");
    }
    return hit != studentList && StudentPicker_TypeAhead(students_, find, hit) ? name() : Then::Stay;
  }

  // Students

  Then search() {  // he is read when the number ends, or the user pauses
    isSeen_ = false;
    StudentPicker_TypeAhead(students_, find, find);
    const TypedCodes::Meaning over = typing_.TypedOver(Str_Trim(DlgItem_GetText(find)));
    if (!over.number.empty()) entries_.passOver(over.number, nobodyBehind(over.key));
    return typing_.IsOpen() ? Then::Stay : settle();
  }

  std::string nobodyBehind(const std::string& code) const {  // it may have been the first digit, or corrected
    return Fmt("no such student.  The %s before it was taken as the code of %d", code.c_str(),
               MemoryList[held_.recordNumber()].StudentID);
  }

  // `doubt`: why nobody gets the codes that are typed now.
  Then name(const std::string& typed = "", const std::string& doubt = "") {
    typing_.Name();
    typed_ = typed;
    doubt_ = doubt;
    return followSelection();
  }

  Then nameTyped(const std::string& typed, const std::string& code) {
    if (typed != Str_Trim(DlgItem_GetText(find))) DlgItem_SetText(find, typed);
    FindField_SetNamed(find, StudentPicker_Find(students_, typed));
    const auto key = [&](int row) { return StudentPicker_Key(students_, row); };
    const int count = List_CountRows(students_), selected = List_FirstSelected(students_);
    if (selected < 0 && !code.empty() && doubt_.empty()) return name(typed, nobodyBehind(code));
    if (selected < 0) return name(typed, "no such student");
    if (Find_IsShared(count, key, typed)) return name(typed, "several have this name");
    const bool isOne = isSeen_ || Str_IsDigits(typed) || Find_IsOnly(selected, count, key, typed);
    return name(typed, isOne ? "" : severalBeginSo);
  }

  bool isNumber(const std::string& typed) const {  // or a name or its beginning, and no slip in a code
    constexpr std::size_t letters = 3;
    const auto key = [&](int row) { return StudentPicker_Key(students_, row); };
    if (Str_IsDigits(typed)) return StudentPicker_HasNumber(students_, typed);
    return typed.size() >= letters && Find_Name(List_CountRows(students_), key, typed) >= 0;
  }

  bool isAnotherSelected() const {
    const int recordNumber = StudentPicker_Selected(students_);
    return recordNumber && recordNumber != held_.recordNumber();
  }

  Then followSelection() {
    if (!isAnotherSelected()) return Then::Stay;
    codedIn_ = 0;
    if (!held_.read(StudentPicker_Selected(students_))) return Then::Close;
    showStudent();
    return Then::Stay;
  }

  bool lookAgain() {
    if (!held_.read(held_.recordNumber())) return false;
    leaveFree();
    return true;
  }

  void leaveFree() {  // he is locked with a code
    held_.release();
    showStudent();
  }

  // Codes

  Then typeCode(const CodeLists::TypedCode& typed) {
    typing_.Type(typed.key, typed.mark.has_value(), typed.list == CodeLists::Morning);
    codedIn_ = typed.list;
    DlgItem_SetText(find, "");
    former_ = pending_;
    if (!doubt_.empty()) entries_.passOver(typed_, doubt_);
    if (!doubt_.empty() || !typed.mark) return Then::Stay;
    pending_ = codes_.Choose(typed.list, *typed.mark);
    isTyped_ = true;
    return typed.list == CodeLists::WholeDay ? settle() : Then::Stay;
  }

  Then chooseCode(ItemId list) {
    const std::optional<CodeLists::Choice> choice = codes_.Accept(list);
    if (!choice) return Then::Stay;
    if (!choice->byArrow || !doubt_.empty()) DlgItem_SelectText(find);
    if (!doubt_.empty()) {
      entries_.passOver(typed_, doubt_);
      showStudent();
    } else if (!isMemberDay(storedCode())) {
      showStudent();
      WarningBox(FormatStudentName_LastFirstM(MemoryList[StudentPicker_Selected(students_)]) +
                 "\n\nStudent is marked as nonmember for this day.  Cannot edit attendance.");
    } else {
      typing_.Choose(list == CodeLists::Morning);
      pending_ = choice->day;
      isTyped_ = false;
      if (choice->byArrow) return Then::Stay;
      codedIn_ = list;  // Backspace leads back there, as to a typed one
      DlgItem_SetText(find, "");
    }
    return Then::Stay;
  }

  // What was typed has ended, and shows what its first key was. `isChosen`: a click has chosen the next student,
  // perhaps another one of the typed name.
  Then take(const TypedCodes::Meaning& typed, bool isChosen) {
    using Meaning = TypedCodes::Meaning;
    const bool isMark = typed.kind == Meaning::None || typed.kind == Meaning::Code;
    if (!isMark) pending_ = former_;
    if ((!isMark || !typed.number.empty()) && settle() == Then::Close) return Then::Close;
    const bool isDoubtful = typed.kind == Meaning::Doubtful;
    const std::string either =
        isDoubtful ? Fmt("may be the code %s and then %s", typed.key.c_str(), typed.number.c_str() + 1) : "";
    if (doubt_.empty()) {
      if (typed.kind == Meaning::NoCode) passOver("no code " + typed.key);
      if (typed.kind == Meaning::LeftOut) passOver("no code");
      if (isDoubtful) passOver(typed.number + " " + either);
    }
    if (typed.number.empty() || isChosen) return Then::Stay;
    if (!isDoubtful) return nameTyped(typed.number, typed.kind == Meaning::Code ? typed.key : "");
    List_SelectRow(students_, -1);
    return name(typed.number, either);
  }

  // Written when the user leaves the codes. The student is free then, until another code is chosen.
  Then settle() {
    if (!pending_) return Then::Stay;
    const Halves chosen = *std::exchange(pending_, std::nullopt), shown = halvesOf(storedCode());
    if (isTyped_ && MayChange(Right::Attendance) && !held_.locked()) {
      if (!held_.read(held_.recordNumber())) return Then::Close;
      if (!held_.locked()) {
        passOver(HeldText({names::Attendance, held_.recordNumber(), "this student"}));
        return Then::Stay;
      }
    }
    if (held_.ensureLocked()) {
      const std::optional<Halves> joined = joinHalves(halvesOf(storedCode()), shown, chosen);
      if (!joined)
        entries_.passOverEntered(held_.recordNumber(), held_.stored());
      else if (!isMemberDay(storedCode()))
        passOver("nonmember on this day");
      else
        store(*joined);
    }
    showStudent();
    return Then::Stay;
  }

  void store(Halves chosen) {
    const AttendanceRec before = held_.stored();
    AttendanceRec record = before;
    record.AttendanceValue[day_ - 1] = ComposeAttDayCode(chosen, storedCode());
    if (!held_.write(record)) return;
    if (!former_) former_ = halvesOf(before.AttendanceValue[day_ - 1]);
    entries_.add(held_.recordNumber(), record, before);
  }

  void passOver(const std::string& why) {
    entries_.passOver(std::to_string(MemoryList[held_.recordNumber()].StudentID), why);
    showStudent();
  }

  // Who was called away, and closes the window later. Whoever looks up an absence has forgotten nothing.
  void passOverForgotten() {
    const std::string typed = Str_Trim(DlgItem_GetText(find));
    if (typed.empty() || !typing_.IsDue() || !MayChange(Right::Attendance)) return;
    if (!doubt_.empty() || halvesOf(storedCode()) == Halves{})
      entries_.passOver(typed, doubt_.empty() ? "no code" : doubt_);
  }

  std::uint8_t storedCode() const { return held_.stored().AttendanceValue[day_ - 1]; }

  void showStudent() {
    if (held_.locked() || held_.readOnly())
      access_.show(held_.locked(), names::Attendance, held_.recordNumber());
    else
      access_.showFree();
    codes_.Show(pending_.value_or(halvesOf(storedCode())));
  }

  const int day_;
  const DlgScope dialog_{230};
  DayEntries entries_{dayList, legend, day_};
  CellList students_ = StudentPicker_Fill(studentList, find);
  CodeLists codes_{wholeDayMark, halvesMark, TdyU};
  RecordAccess access_{{readOnly, Right::Attendance, "this student", "attendance", true}};
  HeldAttendance held_;
  TypedCodes typing_{[this](const std::string& typed) { return isNumber(typed); }};
  std::string typed_, doubt_;      // the number or name typed last, and why it is nobody's; else empty
  bool isSeen_ = false;            // whom it has selected
  std::optional<Halves> pending_;  // chosen, and not written yet
  std::optional<Halves> former_;   // before the last typed code, to put back; none: nothing was pending or written
  bool isTyped_ = false;           // `pending_`: by somebody who may not look
  ItemId codedIn_ = 0;             // the list in which he got his last code by a key; 0: none yet
  int pauses_ = 0;
};
}  // namespace

void EnterDailyAttendanceWin() {
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  const std::optional<int> day = calendar ? ChooseAttendanceDay(*calendar) : std::nullopt;
  if (day) EnterAttendance(*day, *calendar).run();
}
