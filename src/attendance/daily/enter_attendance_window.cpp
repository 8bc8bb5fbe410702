#include "attendance/daily/enter_attendance_window.h"

#include "attendance/daily/code_lists.h"
#include "attendance/daily/day_entries.h"
#include "attendance/daily/held_attendance.h"
#include "attendance/day_fields.h"
#include "platform/alerts.h"
#include "platform/find_field.h"
#include "platform/list_codes.h"
#include "session/record_access.h"
#include "session/student_index.h"
#include "sql/save_lock.h"
#include "students/student_values.h"
#include "students/windows/student_picker.h"

namespace {
using namespace attendance;

enum : ItemId { find = 1101, dayText = 2501, legend, dayNumber, studentList = 2601, dayList = 2605 };
enum : ItemId { wholeDayMark = 2701, halvesMark, readOnly };
enum : ItemId { returned = 561, named, holderHasLeft };  // hits of no item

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

// An entry is always who, Return, code, Return. What can't be entered is listed, and the next entry begins.
class EnterAttendance {
 public:
  EnterAttendance(int day, const SchoolCalendar& calendar) : day_(day), held_(calendar) {
    DlgItem_SetTextNoFocus(dayNumber, Fmt("Day # %d", day));
    DlgItem_SetTextNoFocus(dayText, calendar.text(day, static_cast<int>(Weekday::Whole)));
    Dlg_MapKey(Key::Return, returned);
    FindField_Settle(find, named, studentList);
    List_LeadOn(students_);
    List_SetNone(students_, "There are no students.");
    List_SelectRow(students_, 0);
  }

  void run() {
    if (!entries_.load()) return;
    for (const ItemId item :
         std::initializer_list<ItemId>{find, CodeLists::WholeDay, CodeLists::Morning, CodeLists::Afternoon})
      DlgItem_Enable(item, student() != 0);
    if (look() == Then::Close) return;
    Win_Show(dialog_);
    entries_.showEnd();
    DlgItem_SelectText(find);
    do {
      Dlg_MapKey(Key::Tab, isDue_ ? returned : 0, find);
      CodeLists::MapTab(isDue_ ? 0 : returned);
    } while (accept(Dlg_Modal([this] { return idle(); })) == Then::Stay);
    entries_.tellWhoWasPassedOver();
  }

 private:
  ItemId idle() {
    constexpr int pausesBetweenLooks = 10, pausesOfAMinute = 120;
    if (!FindField_HasCursor() || !DlgItem_GetText(find).empty()) return 0;  // an entry has begun
    if (++pauses_ % pausesOfAMinute == 0) StudentPicker_FollowOthers(students_);
    if (pauses_ % pausesBetweenLooks == 0) entries_.followOthers();
    return access_.pause() ? holderHasLeft : 0;
  }

  Then accept(ItemId hit) {
    if (hit == OK) return Then::Close;
    if (hit == holderHasLeft) return look();
    if (hit == named) return name(Str_Trim(DlgItem_GetText(find)));
    if (hit == returned) goOn();
    if (hit == studentList && Dlg_Event().what == DlgEvent::Entered) {
      DlgItem_SelectText(CodeLists::WholeDay);
    } else if (hit == studentList || NumberPicker_Step(students_, find, hit)) {
      DlgItem_SetTextNoFocus(find, "");
      return expectCode();
    } else if (StudentPicker_TypeAhead(students_, find, hit)) {
      show({});  // until he is named
    }
    const std::optional<ChosenMark> code = codes_.Accept(hit);
    return code ? enter(*code) : Then::Stay;
  }

  void goOn() const {
    if (!isDue_)
      DlgItem_SelectText(find);
    else if (!CodeLists::HaveCursor())
      DlgItem_SelectText(CodeLists::WholeDay);
  }

  // Students

  int student() const { return StudentPicker_Selected(students_); }  // 0: nobody, and that is listed
  std::string number() const { return std::to_string(MemoryList[student()].StudentID); }

  Then name(const std::string& typed) {
    DlgItem_SetTextNoFocus(find, "");
    if (!StudentPicker_Find(students_, typed))
      nameNobody(typed, student() ? "several are called so" : "no such student");
    return expectCode();
  }

  void nameNobody(const std::string& typed, const std::string& why) {
    entries_.passOver(typed, why);
    List_SelectRow(students_, -1);
  }

  Then expectCode() {
    isDue_ = true;
    return look();
  }

  Then look() {  // he is locked only while his code is written
    access_.clear();
    if (!student()) show({});
    if (!student()) return Then::Stay;
    if (!held_.read(student())) return Then::Close;
    if (held_.locked())
      access_.showFree();
    else
      access_.show(false, names::Attendance, student());
    held_.release();
    show(halvesOf(storedCode()));
    return Then::Stay;
  }

  void show(std::optional<Halves> day) { codes_.Show(shown_ = day); }

  // Codes

  Then enter(const ChosenMark& code) {
    if (!code.mark && code.typed.size() > 1) return enterLonger(code.typed);
    isDue_ = false;
    if (code.typed.empty()) DlgItem_SelectText(find);
    if (!student() && code.typed.empty()) DlgItem_Refuse(find, "Find a student first.");
    if (!student()) return Then::Stay;
    if (!held_.read(student())) return Then::Close;
    if (const std::string why = store(code); !why.empty()) entries_.passOver(number(), why);
    held_.release();
    show(halvesOf(storedCode()));
    return Then::Stay;
  }

  // The next number, as if it had been typed in Find. But if a code is due, something was left out: then the code
  // behind it is nobody's.
  Then enterLonger(const std::string& typed) {
    DlgItem_SelectText(find);
    if (!isDue_ || !student()) return name(typed);
    entries_.passOver(number(), "no code");
    nameNobody(typed, "typed for a code");
    return look();
  }

  std::string store(const ChosenMark& code) {  // why not; empty: it is stored, or the user has been told
    const AttendanceRec before = held_.stored();
    const Halves latest = halvesOf(storedCode()), shown = shown_.value_or(latest);
    if (!code.mark) return "no code " + code.typed;
    if (!MayChange(Right::Attendance)) Alert_ReadOnlyRights();
    if (!MayChange(Right::Attendance)) return "";
    if (!held_.locked()) return HeldText({names::Attendance, student(), "this student"});
    if (!isMemberDay(storedCode())) return refuseNonmember(code);
    const std::optional<Halves> joined = joinHalves(latest, shown, CodeLists::Chosen(shown, code.list, *code.mark));
    if (!joined) return "another desk has " + halvesText(latest);
    AttendanceRec record = before;
    record.AttendanceValue[day_ - 1] = ComposeAttDayCode(*joined, storedCode());
    if (held_.write(record)) entries_.add(student(), record, before);
    return "";
  }

  std::string refuseNonmember(const ChosenMark& code) const {
    if (!code.typed.empty()) return "nonmember on this day";
    WarningBox(FormatStudentName_LastFirstM(MemoryList[student()]) +
               "\n\nStudent is marked as nonmember for this day.  Cannot edit attendance.");
    return "";
  }

  std::uint8_t storedCode() const { return held_.stored().AttendanceValue[day_ - 1]; }

  const int day_;
  const DlgScope dialog_{230};
  DayEntries entries_{dayList, legend, day_};
  CellList students_ = StudentPicker_Fill(studentList, find);
  CodeLists codes_{wholeDayMark, halvesMark, TdyU};
  RecordAccess access_{{readOnly, Right::Attendance, "this student", "attendance", true}};
  HeldAttendance held_;
  std::optional<Halves> shown_;  // the day of whom the lists show; none: of nobody
  bool isDue_ = false;           // a code, of the student or of nobody
  int pauses_ = 0;
};
}  // namespace

void EnterDailyAttendanceWin() {
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  const std::optional<int> day = calendar ? ChooseAttendanceDay(*calendar) : std::nullopt;
  if (day) EnterAttendance(*day, *calendar).run();
}
