#include "attendance/daily/enter_attendance_window.h"

#include <algorithm>
#include <map>

#include "attendance/daily/code_lists.h"
#include "attendance/daily/held_attendance.h"
#include "attendance/day_fields.h"
#include "platform/find_field.h"
#include "platform/progress.h"
#include "session/record_access.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/tables/attendance_days.h"
#include "students/student_picker.h"
#include "students/student_values.h"

namespace {
using namespace attendance;

enum : ItemId { find = 1101, dayText = 2501, legend, dayNumber, studentList = 2601, dayList = 2605 };
enum : ItemId { wholeDayMark = 2701, halvesMark, readOnly };
constexpr ItemId holderHasLeft = 565;                         // a hit of no item
enum : ItemId { toCodes = 561, toStudent, typedCode = 700 };  // hits of keys; the last one plus the character
constexpr std::string_view codeKeys = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
constexpr std::uint8_t reservedBit = 0x01;                        // of a day's code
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

struct Entry {  // a row of the day's list
  std::string number, name, morning = {}, afternoon = {};
  bool fifteenDays = false;
  bool replaced = false;  // by a later row
};

struct PassedOver {  // a typed entry that could not be taken
  std::string student, why;
};

std::string numberOf(int recordNumber) { return std::to_string(MemoryList[recordNumber].StudentID); }

constexpr const char* listedMarks[] = {"Pres", "Abs Ex", "Abs Un", "Tdy Ex", "Tdy Un", "Nonm"};

Entry entryOf(int recordNumber, const AttendanceRec& record, int day) {
  const StudentSummaryRecord& student = MemoryList[recordNumber];
  const Halves halves = halvesOf(record.AttendanceValue[day - 1]);
  return {numberOf(recordNumber), FormatStudentName_Full(student), listedMarks[halves.am], listedMarks[halves.pm],
          FifteenDayAbsenceMark(record, day)};
}

std::optional<std::vector<Entry>> entriesOfDay(int day) {
  const WaitCursor reading;
  std::vector<AttendanceRec> records;
  if (!InMem_InitAttendanceMem(records)) return {};
  std::vector<Entry> entries;
  for (const int recordNumber : StuIndex_BuildForGrade(AllGrades, true)) {
    const std::uint8_t code = records[recordNumber].AttendanceValue[day - 1];
    if (isMemberDay(code) && (code & ~reservedBit))
      entries.push_back(entryOf(recordNumber, records[recordNumber], day));
  }
  return entries;
}

std::vector<ListColumn<Entry>> entryColumns() {
  return {
      {"Stu #", 9, Align::Right, &Entry::number},
      {"Name", 0, Align::Left, [](const Entry& entry) { return entry.name + (entry.replaced ? "  (replaced)" : ""); }},
      {"AM", 7, Align::Left, &Entry::morning},
      {"PM", 7, Align::Left, &Entry::afternoon},
      {"", 1, Align::Left, [](const Entry& entry) { return entry.fifteenDays ? "*" : ""; }}};
}

std::optional<Mark> codeOfDigit(char digit) {
  const int mark = digit - '0';
  return mark <= TdyU ? std::optional(static_cast<Mark>(mark)) : std::nullopt;
}
std::optional<Mark> codeNamed(const std::string& beginning) {  // "T" is "Tdy E"
  for (const Mark mark : {Pres, AbsE, AbsU, TdyE, TdyU})
    if (Str_UpperCopy(Str_RemoveBlanks(markText(mark))).starts_with(beginning)) return mark;
  return {};
}
std::optional<Mark> codeBeginning(char key) {
  return Char_IsDigit(key) ? codeOfDigit(key) : codeNamed(Str_UpperCopy(std::string(1, key)));
}

// Number, code, number, code, with a Return or Tab after each of them or without one after the code. So these two keys
// lead to the codes only from a student who has been named since the last code: the next number is never a code.
class EnterAttendance {
 public:
  EnterAttendance(int day, const SchoolCalendar& calendar, std::vector<Entry> entries) : day_(day), held_(calendar) {
    DlgItem_SetTextNoFocus(dayNumber, Fmt("Day # %d", day));
    DlgItem_SetTextNoFocus(dayText, calendar.text(day, static_cast<int>(Weekday::Whole)));
    List_SetNone(entries_, "Nobody is absent or tardy on this day.");
    showLegend(std::ranges::any_of(entries, &Entry::fifteenDays));
    showEntries(std::move(entries));
    Dlg_MapKey(Key::Return, toStudent);  // a typist's Return does not close the window
    for (const ItemId item : {find, studentList}) Dlg_MapKey(Key::Return, toCodes, item);
    for (const ItemId list : {CodeLists::WholeDay, CodeLists::Morning, CodeLists::Afternoon})
      for (const char key : codeKeys) Dlg_MapKey(key, typedCode + key, list);
    FindField_Settle(find, 0);  // whom it has not found is told at the end, as all that was passed over
    List_SelectRow(students_, 0);
  }

  void run() {
    const bool anybody = List_CountRows(students_) > 0;
    List_SetNone(students_, "There are no students.");
    for (const ItemId item :
         std::initializer_list<ItemId>{find, CodeLists::WholeDay, CodeLists::Morning, CodeLists::Afternoon})
      DlgItem_Enable(item, anybody);
    if (anybody && followSelection() == Then::Close) return;
    leaveFree();  // nobody has chosen the first student yet
    Win_Show(dialog_);
    List_SelectRow(entries_, List_CountRows(entries_) - 1);
    DlgItem_SelectText(find);
    do {
      Dlg_MapKey(Key::Tab, isNamed_ || isEntered_ ? toCodes : 0, find);
      CodeLists::MapTab(typing_, toStudent);
    } while (accept(Dlg_Modal([this] { return idle(); })) == Then::Stay);
    held_.release();
    tellWhoWasPassedOver();
  }

 private:
  ItemId idle() {
    constexpr int pausesBetweenLooks = 10, pausesOfAMinute = 120;
    if (doubt_ == severalBeginSo && word_.empty()) doubt_.clear();  // by now he sees who is selected
    if (access_.pause()) return holderHasLeft;
    const bool isTyping = held_.locked() || pending_ || !word_.empty();
    if (++pauses_ % pausesBetweenLooks != 0 || isTyping) return 0;
    if (pauses_ % pausesOfAMinute == 0) StudentPicker_FollowOthers(students_);
    followOthers();
    return 0;
  }

  // What other desks have entered since the list was shown.
  void followOthers() {
    const std::vector<int> students = StuIndex_BuildForGrade(AllGrades, true);
    std::vector<std::int64_t> refNums;
    for (const int recordNumber : students) refNums.push_back(StuRefNumOf(recordNumber));
    std::map<std::uint32_t, std::uint8_t> codes;
    SqlErrorList e;
    if (!SqlSucceeded(SqlFetchDay_Attendance(e, static_cast<std::int16_t>(day_), refNums, codes))) return;
    std::map<std::string, std::pair<std::string, std::string>> listed;
    for (const Entry& entry : entries_.Rows())
      if (!entry.morning.empty()) listed[entry.number] = {entry.morning, entry.afternoon};
    for (const int recordNumber : students) {
      const auto found = codes.find(StuRefNumOf(recordNumber));
      if (found == codes.end()) continue;  // nothing was ever entered, or the student has been deleted
      const std::uint8_t code = found->second;
      const Halves halves = halvesOf(code);
      const std::pair<std::string, std::string> now{listedMarks[halves.am], listedMarks[halves.pm]};
      const auto shown = listed.try_emplace(numberOf(recordNumber), listedMarks[Pres], listedMarks[Pres]).first;
      if (!isMemberDay(code) || shown->second == now) continue;
      AttendanceRec record;
      if (ReadAttendanceRecord(recordNumber, false, record) == Access::Failed) return;
      const Entry entry = entryOf(recordNumber, record, day_);
      if (entry.fifteenDays) showLegend(true);
      addEntry(entry);
    }
  }

  Then accept(ItemId hit) {
    if (hit == holderHasLeft) return lookAgain();
    const ItemId place = DlgItem_WithFocus();
    if (hit == find) doubt_.clear();
    if (hit != find && (settleNumber() == Then::Close || settleForgotten() == Then::Close)) return Then::Close;
    if (const std::optional<Mark> afternoon = hit == find ? std::nullopt : otherHalf()) {
      if (enterAfternoon(*afternoon) == Then::Close) return Then::Close;
      if (hit == toCodes) return Then::Stay;
    }
    if (hit > typedCode && hit <= typedCode + codeKeys.back())
      return acceptKey(static_cast<char>(hit - typedCode), place);
    if (CodeLists::Owns(hit)) return acceptCode(hit);
    if (leaveCodes() == Then::Close || hit == OK) return Then::Close;
    if (hit == toStudent) goToStudent();
    if (hit == toCodes) goToCodes();
    if (CodeLists::GoesOn(hit, typing_)) return Then::Stay;
    if (hit == studentList && StudentPicker_Selected(students_) != held_.recordNumber())
      DlgItem_SetTextNoFocus(find, "");
    if (hit != studentList && !StudentPicker_TypeAhead(students_, find, hit)) return Then::Stay;
    const std::string typed = Str_Trim(DlgItem_GetText(find));
    const auto key = [&](int row) { return StudentPicker_Key(students_, row); };
    const int count = List_CountRows(students_), selected = List_FirstSelected(students_);
    const bool isUnseen = selected >= 0 && !typed.empty() && !Find_IsOnly(selected, count, key, typed);
    doubt_ = Find_IsShared(count, key, typed) ? "several have this name" : isUnseen ? severalBeginSo : "";
    isNamed_ = hit != find || !typed.empty();
    isEntered_ = false;
    return followSelection();
  }

  void goToCodes() {
    const std::string typed = DlgItem_GetText(find);
    const bool isOne = isNamed_ && typed.size() == 1;
    if (isOne && mayBeNumber_ && doubt_ == severalBeginSo) doubt_.clear();
    const bool mayBeCode = std::exchange(mayBeNumber_, false) && isOne && isFound() && codeBeginning(typed[0]);
    const bool isSecond = mayBeCode || (isOne && !isFound() && Char_IsDigit(typed[0]));
    if (isSecond) passOver(mayBeCode ? "may be a code" : "", typed);  // of a code that was typed with two digits
    isNamed_ = (isNamed_ || DlgItem_WithFocus() == studentList) && !isSecond;
    isEntered_ = false;  // one more Tab goes on through the window
    DlgItem_SelectText(isNamed_ ? ItemId{CodeLists::WholeDay} : ItemId{find});
  }

  // Tab has led on from a morning's code, and another code follows that is nobody's number or name: the afternoon's.
  // But where the first one is a number, it may have been that student, and this one his code.
  std::optional<Mark> otherHalf() {
    const std::string typed = DlgItem_GetText(find), first = std::exchange(morning_, "");
    if (first.empty() || !isNamed_ || typed.size() != 1 || StudentPicker_Selected(students_)) return {};
    StudentPicker_Find(students_, first);
    const bool isNumber = Str_IsDigits(first) && StudentPicker_Selected(students_);
    List_SelectRow(students_, -1);
    return isNumber ? std::nullopt : codeBeginning(typed[0]);
  }

  Then enterAfternoon(Mark mark) {
    StudentPicker_Find(students_, numberOf(held_.recordNumber()));
    pending_ = codes_.Choose(CodeLists::Afternoon, mark);
    return enter();
  }

  void goToStudent() {
    DlgItem_SelectText(find);
    typing_.Leave();
    isNamed_ = false;
    isEntered_ = true;
  }

  Then acceptCode(ItemId hit) {
    const std::optional<CodeLists::Choice> choice = codes_.Accept(hit);
    if (!choice) return Then::Stay;
    word_.clear();
    const bool goesOn = choice->by == CodeLists::By::Arrow && isFound();  // through the codes
    if (goesOn)
      typing_.Choose(hit);
    else
      goToStudent();
    if (!isFound()) return passOver();
    if (!refuseNonmember()) pending_ = choice->day;
    return Then::Stay;
  }

  // A digit is a code. Letters begin one that ends with any other key; a digit is then the next student's. So does a
  // digit where it may prove to be his already.
  Then acceptKey(char key, ItemId list) {
    const bool isDigit = Char_IsDigit(key), isReached = typing_.IsReached(list);
    const std::optional<Mark> digitMark = isDigit ? codeOfDigit(key) : std::nullopt;
    if (isDigit && (typing_.IsChosen(list) || (isReached && !digitMark))) return beginNumber(key);
    if (!typing_.IsChosen(list)) word_.clear();
    if (!isDigit || isReached) word_ += key;
    const std::optional<Mark> mark = isDigit ? digitMark : codeNamed(word_);
    if (!mark && isName(word_)) return beginName();
    pending_ = mark && isFound() ? std::optional(codes_.Choose(list, *mark)) : std::nullopt;
    if (isDigit && !isReached) {
      if (pending_) {
        const LastDigit typed{key, held_.recordNumber(), halvesOf(storedCode())};
        const std::size_t passedOver = passedOver_.size();
        if (enter() == Then::Close) return Then::Close;
        if (passedOver_.size() <= passedOver) lastDigit_ = typed;
        return Then::Stay;
      }
      goToStudent();
      return passOver(Fmt("no code %c", key));
    }
    typing_.Choose(list, isDigit ? word_ : "");
    if (!pending_) Sound_Beep();
    showStudent();
    return Then::Stay;
  }

  Then beginNumber(char digit) {
    doubt_.clear();
    const std::string typed = typing_.NumberWith(digit);
    if (typing_.TakesBack()) {
      if (pending_) withCode_ = {held_.recordNumber(), *pending_};
      word_.clear();
      pending_.reset();
      showStudent();
    }
    return leaveCodes() == Then::Close ? Then::Close : beginStudent(typed);
  }

  bool isName(const std::string& word) const {  // or its beginning, and no slip in a code
    constexpr std::size_t letters = 3;
    const auto key = [&](int row) { return StudentPicker_Key(students_, row); };
    return word.size() >= letters && Find_Name(List_CountRows(students_), key, word) >= 0;
  }

  // Whoever was interrupted after a student types the next name where his code belongs.
  Then beginName() {
    const std::string typed = std::exchange(word_, "");
    pending_.reset();
    passOver("no code");
    typing_.Leave();
    doubt_.clear();
    return beginStudent(typed);
  }

  Then beginStudent(const std::string& typed) {  // the next keys go on with his number or name
    const int end = static_cast<int>(typed.size());
    DlgItem_SetText(find, typed);
    DlgItem_SelectText(find, end, end);
    StudentPicker_Find(students_, typed);
    isNamed_ = true;
    return followSelection();
  }

  // The next number is whole. Its first digit may have been a code, and only the rest is the number.
  Then settleNumber() {
    const auto withCode = std::exchange(withCode_, {});
    const std::string whole = DlgItem_GetText(find), rest = whole.substr(std::min<std::size_t>(1, whole.size()));
    if (!withCode || rest.empty() || rest[0] == '0') return Then::Stay;
    const bool isNumber = StudentPicker_Selected(students_) != 0;
    StudentPicker_Find(students_, rest);
    const bool isOther = StudentPicker_Selected(students_) != 0;
    if (isOther && !isNumber) {
      const auto& [recordNumber, code] = *withCode;
      StudentPicker_Find(students_, numberOf(recordNumber));
      if (!held_.read(recordNumber)) return Then::Close;
      pending_ = code;
      if (enter() == Then::Close) return Then::Close;
      DlgItem_SetText(find, rest);
      StudentPicker_Find(students_, rest);
      isNamed_ = true;
      isEntered_ = false;
      return followSelection();
    }
    StudentPicker_Find(students_, whole);
    if (!isOther) return Then::Stay;
    List_SelectRow(students_, -1);
    doubt_ = Fmt("may be the code %c and then %s", whole[0], rest.c_str());
    return Then::Stay;
  }

  // Whoever was interrupted after a student types the next number where his code belongs: its first digit was taken
  // for one, and the rest is nobody's.
  Then settleForgotten() {
    const LastDigit last = std::exchange(lastDigit_, {});
    const std::string typed = DlgItem_GetText(find), number = last.digit + typed;
    if (!last.digit || !Str_IsDigits(typed) || StudentPicker_Selected(students_)) return Then::Stay;
    StudentPicker_Find(students_, number);
    if (!StudentPicker_Selected(students_)) return Then::Stay;
    StudentPicker_Find(students_, numberOf(last.recordNumber));
    if (!held_.read(last.recordNumber)) return Then::Close;
    pending_ = last.former;
    settle();
    passOver("no code");
    DlgItem_SetText(find, number);
    StudentPicker_Find(students_, number);
    isNamed_ = true;
    isEntered_ = false;
    return followSelection();
  }

  Then leaveCodes() {
    const std::string word = std::exchange(word_, "");
    if (pending_ && typing_.IsChosen(CodeLists::Morning) && typing_.IsReached(CodeLists::Morning)) morning_ = word;
    mayBeNumber_ = mayBeNumber_ || typing_.TakesBack() || !morning_.empty();
    typing_.Leave();
    if (!word.empty()) return pending_ ? enter() : passOver("no code " + word);
    settle();
    return Then::Stay;
  }

  // The codes are those of the student found last, also when what was typed is nobody's number or name.
  bool isFound() const { return StudentPicker_Selected(students_) == held_.recordNumber() && doubt_.empty(); }

  Then enter() {  // a typed code
    const Halves chosen = *std::exchange(pending_, std::nullopt), shown = halvesOf(storedCode());
    goToStudent();
    if (MayChange(Right::Attendance) && !held_.locked()) {
      if (!held_.read(held_.recordNumber())) return Then::Close;
      if (!held_.locked())
        return passOver(HolderOrAnother(names::Attendance, held_.recordNumber()) + " has this student open");
      if (halvesOf(storedCode()) != shown) return passOverEntered();
    }
    if (!isMemberDay(storedCode())) return passOver("nonmember on this day");
    pending_ = chosen;
    settle();
    return Then::Stay;
  }

  // No message yet: it would swallow the next students of somebody who is not looking.
  Then passOver(const std::string& why = "", const std::string& typed = "") {
    Sound_Beep();
    PassedOver entry{typed.empty() ? numberOf(held_.recordNumber()) : typed, why};
    if (!isFound()) entry = {DlgItem_GetText(find), doubt_.empty() ? "no such student" : doubt_};
    addEntry({entry.student, "Not entered: " + entry.why});
    passedOver_.push_back(std::move(entry));
    showStudent();
    return Then::Stay;
  }

  Then passOverEntered() {
    const Entry entered = entryOf(held_.recordNumber(), held_.stored(), day_);
    const bool isWholeDay = entered.morning == entered.afternoon;
    return passOver("another desk has " + entered.morning + (isWholeDay ? "" : ", " + entered.afternoon));
  }

  void tellWhoWasPassedOver() const {  // their rows may have scrolled out of sight
    if (passedOver_.empty()) return;
    std::string text = Fmt("Not entered for day # %d:\n", day_);
    for (const auto& [student, why] : passedOver_) text += "\n" + student + ": " + why;
    WarningBox(text);
  }

  void settle() {  // the student is free then, until another code is chosen
    if (!pending_) return;
    const Halves chosen = *std::exchange(pending_, std::nullopt);
    const Halves shown = halvesOf(storedCode());
    const bool isLocked = held_.ensureLocked();
    if (isLocked && halvesOf(storedCode()) != shown)
      passOverEntered();
    else if (isLocked && !refuseNonmember())
      store(chosen);
    showStudent();
  }

  void store(Halves chosen) {
    const Entry former = entryOf(held_.recordNumber(), held_.stored(), day_);
    const bool isNews = (storedCode() & ~reservedBit) && !isListed(former);  // from another desk
    AttendanceRec record = held_.stored();
    record.AttendanceValue[day_ - 1] = ComposeAttDayCode(chosen, storedCode());
    if (!held_.write(record)) return;
    if (isNews) addEntry(former);
    const Entry entry = entryOf(held_.recordNumber(), record, day_);
    showLegend(entry.fifteenDays);
    if (entry.fifteenDays) Sound_Beep();
    addEntry(entry);
    std::erase_if(passedOver_, [&](const PassedOver& earlier) { return earlier.student == entry.number; });
  }

  bool refuseNonmember() {
    if (isMemberDay(storedCode())) return false;
    showStudent();
    WarningBox("Student is marked as nonmember for this day.  Cannot edit attendance.");
    return true;
  }

  Then followSelection() {
    if (List_CountRows(students_) == 0) return Then::Stay;
    const int recordNumber = StudentPicker_Selected(students_);
    if (recordNumber == 0 || recordNumber == held_.recordNumber()) return Then::Stay;
    if (!held_.read(recordNumber)) return Then::Close;
    showStudent();
    return Then::Stay;
  }

  Then lookAgain() {
    if (pending_ || !word_.empty()) return Then::Stay;
    if (!held_.read(held_.recordNumber())) return Then::Close;
    leaveFree();
    return Then::Stay;
  }

  void leaveFree() {  // he is locked with a code
    held_.release();
    showStudent();
  }

  std::uint8_t storedCode() const { return held_.stored().AttendanceValue[day_ - 1]; }

  void showStudent() {
    if (held_.locked() || held_.readOnly())
      access_.show(held_.locked(), names::Attendance, held_.recordNumber());
    else
      access_.showFree();
    codes_.Show(pending_.value_or(halvesOf(storedCode())));
  }

  void showLegend(bool shown) { DlgItem_SetTextNoFocus(legend, shown ? "* 15 Days of Absence" : ""); }

  bool isListed(const Entry& entry) const {
    return std::ranges::any_of(entries_.Rows(), [&](const Entry& listed) {
      return !listed.replaced && listed.number == entry.number && listed.morning == entry.morning &&
             listed.afternoon == entry.afternoon;
    });
  }

  void addEntry(Entry entry) {
    std::vector<Entry> entries = entries_.Rows();
    for (Entry& earlier : entries)
      if (earlier.number == entry.number && !entry.morning.empty()) earlier.replaced = true;
    entries.push_back(std::move(entry));
    showEntries(std::move(entries));
  }

  void showEntries(std::vector<Entry> entries) {
    entries_.Show(std::move(entries));
    List_SelectRow(entries_, List_CountRows(entries_) - 1);
  }

  const int day_;
  DlgScope dialog_{230};
  RowList<Entry> entries_{dayList, entryColumns()};
  CellList students_ = StudentPicker_Fill(studentList, find);
  CodeLists codes_{wholeDayMark, halvesMark, TdyU};
  RecordAccess access_{{readOnly, Right::Attendance, "this student", "attendance", true}};
  HeldAttendance held_;
  bool isNamed_ = false;    // a student, since the last code
  bool isEntered_ = false;  // a code, and nothing was typed since
  // The last code: it was typed where Tab leads whoever has left one out. The next digit may be the code then.
  bool mayBeNumber_ = false;
  std::string morning_;  // that code, if it is one for the morning
  TypedCodes typing_;
  // The student whose code has become the beginning of the next number, and that code.
  std::optional<std::pair<int, Halves>> withCode_;
  struct LastDigit {
    char digit = 0;  // a code, and nothing was typed since but a number; 0: none
    int recordNumber = 0;
    Halves former;
  } lastDigit_;
  std::string doubt_;              // why the number or name that was typed is nobody's
  std::string word_;               // the letters of a code
  std::optional<Halves> pending_;  // written when the user leaves the code lists
  std::vector<PassedOver> passedOver_;
  int pauses_ = 0;
};
}  // namespace

void EnterDailyAttendanceWin() {
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  const std::optional<int> day = calendar ? ChooseAttendanceDay(*calendar) : std::nullopt;
  if (!day) return;
  if (auto entries = entriesOfDay(*day)) EnterAttendance(*day, *calendar, std::move(*entries)).run();
}
