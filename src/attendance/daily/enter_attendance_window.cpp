#include "attendance/daily/enter_attendance_window.h"

#include "attendance/daily/code_lists.h"
#include "attendance/daily/day_entries.h"
#include "attendance/day_fields.h"
#include "attendance/kept_dates.h"
#include "platform/alerts.h"
#include "platform/find_field.h"
#include "platform/list_codes.h"
#include "session/read_only.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"
#include "sql/save_lock.h"
#include "sql/tables/attendance_days.h"
#include "students/student_values.h"
#include "students/windows/student_picker.h"

namespace {
using namespace attendance;

enum : ItemId { find = 1101, dayText = 2501, legend, dayNumber, studentList = 2601, dayList = 2605 };
enum : ItemId { wholeDayMark = 2701, halvesMark, readOnly };
enum : ItemId { returned = 561, named };  // hits of no item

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
    const ItemId hit = Dlg_Modal([&] { return calendar.isOfToday() ? 0 : Cancel; });
    if (hit == Cancel) return {};
    if (fields.Accept(hit, choice) && hit == OK) return choice.day;
  }
}

// Merges in what another workstation has entered since the day was `shown`. None: the two conflict. A whole-day code
// means both halves, even one that it leaves as it was.
std::optional<Halves> joinHalves(Halves latest, Halves shown, Halves chosen) {
  Overlap both;
  const Halves joined = JoinParts(latest, shown, chosen, both, &Halves::am, &Halves::pm);
  const bool isWholeDay = chosen.am == chosen.pm;
  return latest == shown || (!isWholeDay && !both.found) ? std::optional(joined) : std::nullopt;
}

// An entry is always who, Return, code, Return. What can't be entered is listed, and the next entry begins.
class EnterAttendance {
 public:
  EnterAttendance(int day, const SchoolCalendar& calendar) : day_(day), calendar_(calendar) {
    ReadOnly_Show(readOnly, ReadOnly_ByRight(Right::Attendance, "attendance"));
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
      Dlg_MapKey(Key::Tab, due_ ? returned : 0, find);
      CodeLists::MapTab(due_ ? 0 : returned);
    } while (accept(Dlg_Modal([this] { return idle(); })) == Then::Stay);
    entries_.tellWhoWasPassedOver();
  }

 private:
  ItemId idle() {
    constexpr int pausesBetweenLooks = 10, pausesOfAMinute = 120;
    if (!calendar_.isOfToday()) return OK;
    if (!FindField_HasCursor() || !DlgItem_GetText(find).empty()) return 0;  // an entry has begun
    if (++pauses_ % pausesOfAMinute == 0) StudentPicker_FollowOthers(students_);
    if (pauses_ % pausesBetweenLooks == 0) entries_.followOthers();
    return 0;
  }

  Then accept(ItemId hit) {
    if (hit == OK) return Then::Close;
    if (hit == named) return name(Str_Trim(DlgItem_GetText(find)));
    if (hit == returned) goOn();
    if (hit == studentList && Dlg_Event().what == DlgEvent::Entered) {
      DlgItem_SelectText(CodeLists::WholeDay);
    } else if (hit == studentList || NumberPicker_Step(students_, find, hit)) {
      DlgItem_SetTextNoFocus(find, "");
      return expect(CodeOrNumber);
    } else if (StudentPicker_TypeAhead(students_, find, hit)) {
      show({});  // until a student is named
    }
    if (hit == dayList) return correctEntry();
    const std::optional<ChosenMark> code = codes_.Accept(hit);
    return code ? enter(*code) : Then::Stay;
  }

  void goOn() {
    entries_.showEnd();
    if (!due_)
      DlgItem_SelectText(find);
    else if (!CodeLists::HaveCursor())
      DlgItem_SelectText(CodeLists::WholeDay);
  }

  // Students

  int student() const { return StudentPicker_Selected(students_); }  // 0: nobody, and the list says why
  std::string number() const { return std::to_string(MemoryList[student()].StudentID); }

  Then name(const std::string& typed) {
    DlgItem_SetTextNoFocus(find, "");
    if (!StudentPicker_Find(students_, typed)) nameNobody(typed, student() ? "several match" : "no such student");
    return expect(Code);
  }

  Then correctEntry() {  // a click on an entry is one on its student
    DlgItem_SetTextNoFocus(find, "");
    if (!StudentPicker_Find(students_, entries_.selected())) List_SelectRow(students_, -1);
    if (Dlg_Event().what != DlgEvent::KeyPress) DlgItem_SelectText(CodeLists::WholeDay);
    return expect(CodeOrNumber);
  }

  void nameNobody(const std::string& typed, const std::string& why) {
    entries_.passOver(typed, why);
    List_SelectRow(students_, -1);
  }

  enum Due { Nothing, Code, CodeOrNumber };  // CodeOrNumber: after a click, which may have been only to look
  Then expect(Due next) {
    due_ = next;
    return look();
  }

  Then look() {
    if (!student()) return show({});
    const std::uint32_t refNum = StuRefNumOf(student());
    std::map<std::uint32_t, std::uint8_t> codes;
    SqlErrorList e;
    const Rc rc = SqlFetchDay_Attendance(e, static_cast<std::int16_t>(day_), std::array{std::int64_t{refNum}}, codes);
    if (!SqlSucceededOrTold(rc, e, "IO Error - Error reading attendance record.")) return Then::Close;
    return show(halvesOf(codes[refNum]));
  }

  Then show(std::optional<Halves> day) {
    codes_.Show(shown_ = day);
    return Then::Stay;
  }

  // Codes

  Then enter(const ChosenMark& code) {
    if (!code.mark && code.typed.size() > 1) return enterLonger(code.typed);
    due_ = Nothing;
    if (code.typed.empty()) DlgItem_SelectText(find);
    if (!student() && code.typed.empty()) DlgItem_Refuse(find, "Find a student first.");
    if (!student()) return Then::Stay;
    if (const std::string why = store(code); !why.empty()) entries_.passOver(number(), why);
    if (code.typed.empty()) entries_.showEnd();
    return show(shown_);
  }

  // Takes it as the next number, as if typed in Find. But if only a code is due, something was left out, and the code
  // after it belongs to nobody.
  Then enterLonger(const std::string& typed) {
    DlgItem_SelectText(find);
    if (due_ != Code || !student()) return name(typed);
    entries_.passOver(number(), "no code");
    nameNobody(typed, "typed as a code");
    return look();
  }

  std::string store(const ChosenMark& code) {  // why not; empty: it is stored, or the user has been told
    if (!code.mark) return "no code " + code.typed;
    if (!MayChange(Right::Attendance)) Alert_ReadOnlyRights();
    if (!MayChange(Right::Attendance) || !KeepsDates(calendar_, {day_})) return "";
    AttendanceRec latest;
    std::optional<AttendanceRec> entered;
    SqlErrorList e;
    const Rc rc = write(e, code, latest, entered);
    if (!SqlSucceeded(rc) && SqlStateToErrorCode(e) == SqlCode::Held)
      return HeldText({names::Attendance, student(), "this student"});
    if (!SqlSucceededOrTold(rc, e, "")) return "";
    shown_ = halvesOf(codeIn(entered.value_or(latest)));
    if (!isMemberDay(codeIn(latest))) return refuseNonmember(code);
    if (!entered) return "another user has " + halvesText(halvesOf(codeIn(latest)));
    entries_.add(student(), *entered, latest);
    return "";
  }

  // Stores it right away. `entered` stays empty for a nonmember, or if another workstation's entry conflicts.
  Rc write(SqlErrorList& e, const ChosenMark& code, AttendanceRec& latest,
           std::optional<AttendanceRec>& entered) const {
    AllOrNothing writing;
    Rc rc = SqlFetchOneStudentAttendance(e, latest, true, StuRefNumOf(student()));
    if (!SqlSucceeded(rc) || !isMemberDay(codeIn(latest))) return rc;
    const Halves stored = halvesOf(codeIn(latest)), shown = shown_.value_or(stored);
    const std::optional<Halves> joined = joinHalves(stored, shown, CodeLists::Chosen(shown, code.list, *code.mark));
    if (!joined) return rc;
    entered = latest;
    entered->AttendanceValue[day_ - 1] = ComposeAttDayCode(*joined, codeIn(latest));
    rc = ChangeAttendanceRecord(e, student(), latest, *entered);
    return SqlSucceeded(rc) ? writing.commit(e) : rc;
  }

  std::string refuseNonmember(const ChosenMark& code) const {
    if (!code.typed.empty()) return "nonmember on this day";
    WarningBox(FormatStudentName_LastFirstM(MemoryList[student()]) +
               "\n\nStudent is marked as nonmember for this day.  Cannot edit attendance.");
    return "";
  }

  std::uint8_t codeIn(const AttendanceRec& record) const { return record.AttendanceValue[day_ - 1]; }

  const int day_;
  const SchoolCalendar& calendar_;
  const DlgScope dialog_{230};
  DayEntries entries_{dayList, legend, day_};
  CellList students_ = StudentPicker_Fill(studentList, find);
  CodeLists codes_{wholeDayMark, halvesMark, TdyU};
  std::optional<Halves> shown_;  // the day that the lists show; none: no student's
  Due due_ = Nothing;            // for the student, or for nobody
  int pauses_ = 0;
};
}  // namespace

void EnterDailyAttendanceWin() {
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  const std::optional<int> day = calendar ? ChooseAttendanceDay(*calendar) : std::nullopt;
  if (day) EnterAttendance(*day, *calendar).run();
}
