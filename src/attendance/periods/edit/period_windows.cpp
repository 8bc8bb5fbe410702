#include "attendance/periods/edit/period_windows.h"

#include "attendance/calendar/day_columns.h"
#include "attendance/daily/code_lists.h"
#include "attendance/day_fields.h"
#include "attendance/kept_dates.h"
#include "attendance/periods/edit/period_grid.h"
#include "attendance/reasons_cutoffs.h"
#include "platform/find_field.h"
#include "session/record_access.h"
#include "session/student_index.h"
#include "students/student_picker.h"
#include "students/student_records.h"
#include "students/student_values.h"

namespace periods {
namespace {
enum : ItemId { add = OK, done = 1061, find = 1101, subject = 2510, readOnly, activeList = 2601, offeredList };
enum : ItemId { previous = 561, next, typed, toMarks, holderHasLeft };  // hits of keys, and of no item

const std::string studentBusy = "Student's attendance record is busy or locked. ",
                  dayBusy = "The Attendance record for this day is busy or locked. ";

bool mayChange() { return MayChange(Right::PeriodAttendance); }

struct StudentDay {
  int recordNumber, day;
  bool operator==(const StudentDay&) const = default;
};

// What is shown. The student is locked until it is saved or another one is read, and with him his marks: whoever writes
// any locks his attendance first. The day, which all its students share, is locked for the moment of a save.
class HeldDay {
 public:
  enum State { Locked, Free, NoRight, StudentBusy, Failed };
  ~HeldDay() { ReleaseRows(); }

  State read(StudentDay which) {
    which_ = which;
    hold();
    shown_ = row();
    return state_;
  }
  State look(StudentDay which) {  // for whom nobody has chosen yet: he is locked when he is edited
    if (read(which) != Locked) return state_;
    ReleaseRows();
    return state_ = Free;
  }

  // False: nothing changed, and the user knows. A lock that has ended with the connection is asked for again.
  bool save(const PeriodAttendanceRow& row, const SchoolCalendar& calendar) {
    if ((state_ != Locked || !RowsStillLocked()) && hold() != Locked) {
      if (state_ != Failed) WarningBox(whyBusy("Cannot edit attendance."));
      return false;
    }
    if (!KeepsDates(calendar, {which_.day})) return false;
    if (store(row, whoSetsTheDay(row, calendar), calendar)) return true;
    hold();  // without the day
    return false;
  }

  std::string whyBusy(const char* what) const {
    return studentBusy + what + "\n\n" + HolderOrAnother(names::Attendance, which_.recordNumber) +
           " has this student open.";
  }
  State state() const { return state_; }
  const PeriodDay& marks() const { return marks_; }
  PeriodAttendanceRow row() const { return marks_.rowOf(StuRefNumOf(which_.recordNumber)); }
  bool isMember() const { return isMemberDay(daily_.AttendanceValue[which_.day - 1]); }

 private:
  // A parent has called, the office has entered the day, and one period is corrected here: that alone ends no absence.
  PeriodDay::From whoSetsTheDay(const PeriodAttendanceRow& row, const SchoolCalendar& calendar) const {
    const std::uint8_t stored = daily_.AttendanceValue[which_.day - 1];
    PeriodDay marks = marks_;
    marks.put(row, PeriodDay::From::Teacher, stored, calendar);
    if (!marks.leftAlone().contains(row.StuRefNum)) return PeriodDay::From::Office;
    if (!MayChange(Right::Attendance)) return PeriodDay::From::Teacher;
    const auto text = [](Halves day) {
      const std::string am = attendance::markText(day.am);
      return day.am == day.pm ? am : am + " / " + attendance::markText(day.pm);
    };
    const std::string question = Fmt(
        "The office has entered \"%s\" for %s on day # %d.  By the class periods it would be \"%s\".\n\nReplace it?",
        text(halvesOf(stored)).c_str(), FormatStudentName_LastFirstM(MemoryList[which_.recordNumber]).c_str(),
        which_.day, text(marks.madeOf(row.StuRefNum)).c_str());
    const bool replaces = Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
    return replaces ? PeriodDay::From::Office : PeriodDay::From::Teacher;
  }

  bool store(const PeriodAttendanceRow& row, PeriodDay::From from, const SchoolCalendar& calendar) const {
    PeriodDay latest;
    const Access day = latest.read(which_.day, true);
    if (day == Access::ReadOnly) WarningBox(dayBusy + "Cannot edit attendance.");
    if (day != Access::Locked) return false;
    if (latest.rowOf(row.StuRefNum) != shown_ && !AskToReplaceOthersChanges("this student's periods")) return false;
    if (row != shown_)  // a student who was only looked up keeps the day that the office has set
      latest.put(row, from, daily_.AttendanceValue[which_.day - 1], calendar);
    SqlErrorList e;
    if (SqlSucceeded(RefuseGoneStudent(e, row.StuRefNum)) && SqlSucceeded(latest.write(e))) return CommitEdits();
    DisplaySqlError("There was a problem updating the period attendance information.", e);
    return false;
  }

  State hold() {
    ReleaseRows();
    const NoLockWait whetherOthersHoldHim;
    const Access student = ReadAttendanceRecord(which_.recordNumber, mayChange(), daily_);
    const Access day = student == Access::Failed ? student : marks_.read(which_.day, false);
    if (day == Access::Failed) ReleaseRows();
    state_ = day == Access::Failed ? Failed : student == Access::Locked ? Locked : mayChange() ? StudentBusy : NoRight;
    return state_;
  }

  StudentDay which_{};
  PeriodAttendanceRow shown_;
  State state_ = Failed;
  AttendanceRec daily_;
  PeriodDay marks_;
};

// What the two windows differ in.
struct View {
  std::function<std::optional<std::vector<StudentDay>>()> active;  // none: the user has been told
  std::function<std::string(const StudentDay&)> text;
  std::function<std::optional<StudentDay>()> offered;  // the one selected in the second list
  std::function<void(ItemId)> typeAhead;
  std::function<void(const std::string&)> select;                                  // whom or which day a number means
  std::function<bool(const std::string&)> isShared = [](auto&) { return false; };  // it is the name of several
  const char *nonmember, *none;
  std::function<void()> followOthers{};  // who add students, or give them other numbers
};

class PeriodWindow {
 public:
  PeriodWindow(View view, const SchoolCalendar& calendar) : view_(std::move(view)), calendar_(calendar) {
    List_SetNone(active_, view_.none);
    Dlg_MapKey(Key::PageUp, previous);
    Dlg_MapKey(Key::PageDown, next);
    // Whoever goes on from a number by keyboard means it, also without a Return.
    FindField_Settle(find, typed, offeredList);
  }

  void run(Dialog dialog) {
    if (!list({})) return;
    if (!active_.Rows().empty() && look(active_.Rows().front()) == Then::Close) return;
    show();
    Win_Show(dialog);
    DlgItem_SelectText(find);
    do {
      DlgItem_Enable(add, view_.offered().has_value() || isBegun_);
      const bool isNumber = !Str_Trim(DlgItem_GetText(find)).empty();
      Dlg_MapKey(Key::Tab, isNumber && current_ ? toMarks : 0, find);  // number, Tab, mark, as in the other windows
    } while (accept(Dlg_Modal([this] { return idle(); })) == Then::Stay);
  }

 private:
  ItemId idle() {
    constexpr int pausesOfAMinute = 120;
    isSeen_ = true;
    if (access_.pause()) return holderHasLeft;
    if (++pauses_ % pausesOfAMinute != 0 || isTyped_ || !view_.followOthers) return 0;
    if (held_.state() != HeldDay::Locked || RowsStillLocked()) view_.followOthers();
    return 0;
  }

  // A surname of several, and the user has not paused to see who is selected.
  bool isDoubtful(std::string_view name) const { return !isSeen_ && !Str_IsDigits(name) && !FindField_IsNamed(find); }

  Then accept(ItemId hit) {
    if (hit == holderHasLeft) return changed_ ? Then::Stay : lookAgain();
    if (hit != find && !settleBegun()) return Then::Stay;
    const PeriodGrid::Wish wish = grid_.Accept(hit);
    isBegun_ = false;
    if (hit == done) return save() || discard() ? Then::Close : Then::Stay;
    if (hit == find && Dlg_Event().what == DlgEvent::Changed) {
      isTyped_ = !Str_Trim(DlgItem_GetText(find)).empty();
      isSeen_ = false;
    }
    // A click may be meant for a row that would move.
    if (hit == add || (hit == typed && (Dlg_Event().byKey || !view_.offered()))) return addOffered(hit == typed);
    if (wish.edit && isTyped_) {
      show();
      DlgItem_Refuse(find, Fmt("\"%s\" has not been added yet.  Press Return here, and then choose the mark.",
                               Str_Trim(DlgItem_GetText(find)).c_str()));
      return Then::Stay;
    }
    if (hit == toMarks) {
      PeriodGrid::Select();
    } else if (hit == previous || hit == next || hit == activeList) {
      const int row = List_FirstSelected(active_) + (hit == next) - (hit == previous);
      if (row >= 0 && row < List_CountRows(active_)) return goTo(active_.Rows()[row]);
      show();
    } else if (wish.edit) {
      if (mayEdit()) {
        edit_ = *wish.edit;
        changed_ = true;
      } else {
        grid_.Refuse();
      }
      show();
    } else {
      view_.typeAhead(hit);
    }
    if (wish.nextNumber.empty()) return Then::Stay;
    beginNumber(wish.nextNumber);
    if (held_.state() == HeldDay::Locked) begun_ = wish;
    return Then::Stay;
  }

  void beginNumber(const std::string& typed) {
    const int end = static_cast<int>(typed.size());
    DlgItem_SetText(find, typed);
    DlgItem_SelectText(find, end, end);
    view_.select(typed);
    isBegun_ = isTyped_ = true;
  }

  // The next number is whole. Its first digit may have been a mark, and the number only the rest. False: both make
  // sense, and the user has to type it again.
  bool settleBegun() {
    const PeriodGrid::Wish begun = std::exchange(begun_, {});
    const std::string whole = DlgItem_GetText(find), rest = whole.substr(std::min<std::size_t>(1, whole.size()));
    const std::optional<StudentDay> meant = view_.offered();
    if (!begun.withMark || whole.empty() || rest.starts_with('0')) return true;
    if (!rest.empty()) view_.select(rest);
    const std::optional<StudentDay> other = view_.offered();
    if (other && !meant) {
      edit_ = *begun.withMark;
      beginNumber(rest);
      show();
      return true;
    }
    view_.select(whole);
    const int today = calendar_.today();
    const bool isFarAhead = whole.size() > 2 && meant && meant->day > today && other && other->day <= today;
    if (!other || !(begun.afterTab || rest.empty() || isFarAhead)) return true;
    show();  // in place of what was clicked
    const std::string otherwise = rest.empty() ? "" : " and then " + rest;
    DlgItem_Refuse(find, Fmt("It may be the next number, or the mark %c%s.  Neither was taken: type the number again.",
                             whole[0], otherwise.c_str()));
    return false;
  }

  static bool discard() {
    return Alert_Question(Alert::YesNo, {"The changes could not be saved.  Close without them?"}) == Answer::Yes;
  }

  bool mayEdit() {  // false: what is shown is what is stored now, and the user knows
    if (held_.state() == HeldDay::Locked || changed_) return true;
    if (!mayChange()) {
      Alert_ReadOnlyRights();
      return false;
    }
    const PeriodAttendanceRow shown = edit_.row();
    const HeldDay::State state = held_.read(*current_);
    if (state == HeldDay::Failed) return false;
    edit_ = PeriodEdit(held_.row());
    const bool isSame = edit_.row() == shown;
    if (state != HeldDay::Locked)
      WarningBox(held_.whyBusy("Cannot edit attendance."));
    else if (!isSame)
      WarningBox(
          "Another user has changed these periods meanwhile.  They are shown as they are now: please choose again.");
    return state == HeldDay::Locked && isSame;
  }

  bool save() {
    if (changed_ && held_.save(edit_.row(), calendar_)) changed_ = false;
    return !changed_;
  }

  Then goTo(StudentDay which) {
    isTyped_ = false;
    if ((which != current_ || held_.state() != HeldDay::Locked) && save() && open(which) == Then::Close)
      return Then::Close;
    show();
    return Then::Stay;
  }

  Then open(StudentDay which) {
    const HeldDay::State state = held_.read(which);
    if (state == HeldDay::Failed || !list(which)) return Then::Close;
    if (state == HeldDay::StudentBusy) WarningBox(held_.whyBusy("Cannot edit student now."));
    return Then::Stay;
  }

  Then look(StudentDay which) {
    return held_.look(which) == HeldDay::Failed || !list(which) ? Then::Close : Then::Stay;
  }

  Then lookAgain() {  // while others have the student, all stays where the user reads it
    const HeldDay::State state = held_.look(*current_);
    if (state == HeldDay::Failed) return Then::Close;
    const PeriodEdit stored(held_.row());
    if (state != HeldDay::StudentBusy || stored.row() != edit_.row()) {
      edit_ = stored;
      grid_.Show(edit_);
    }
    showAccess();
    return Then::Stay;
  }

  Then addOffered(bool byName) {
    const std::optional<StudentDay> which = view_.offered();
    const std::string name = Str_Trim(DlgItem_GetText(find));
    const bool isShared = which && byName && !FindField_IsRefused(find) && (view_.isShared(name) || isDoubtful(name));
    isTyped_ = false;
    DlgItem_SelectText(find);
    if (!which || isShared) {
      DlgItem_Refuse(find, isShared ? Find_SharedText(name) : Find_NobodyText(name));
      return Then::Stay;
    }
    if (std::ranges::count(active_.Rows(), *which)) return goTo(*which);
    if (!mayChange()) Alert_ReadOnlyRights();
    if (!mayChange() || !save()) return Then::Stay;
    if (held_.read(*which) == HeldDay::Failed) return Then::Close;
    if (const std::string refusal = refusalToAdd(); refusal.empty()) {
      if (!list(which)) return Then::Close;
      changed_ = true;
    } else {
      ReleaseRows();
      WarningBox(refusal);
      if (current_ && look(*current_) == Then::Close) return Then::Close;
    }
    show();
    return Then::Stay;
  }

  std::string refusalToAdd() const {
    if (held_.state() == HeldDay::StudentBusy) return held_.whyBusy("Cannot edit student now.");
    if (!held_.isMember()) return view_.nonmember;
    return held_.marks().hasRoomFor(held_.row().StuRefNum) ? "" : "IO Error. No more room for data for this day.";
  }

  // The one that is held is listed even without a mark.
  bool list(std::optional<StudentDay> held) {
    std::optional<std::vector<StudentDay>> rows = view_.active();
    if (!rows) return false;
    if (held && !std::ranges::count(*rows, *held)) rows->push_back(*held);
    std::ranges::sort(*rows, [](StudentDay a, StudentDay b) {
      return a.recordNumber == b.recordNumber ? a.day < b.day : CompareStudents_Name(a.recordNumber, b.recordNumber);
    });
    active_.Show(std::move(*rows));
    current_ = held;
    if (held) edit_ = PeriodEdit(held_.row());
    return true;
  }

  void show() {
    const std::vector<StudentDay>& rows = active_.Rows();
    if (current_) List_SelectRow(active_, static_cast<int>(std::ranges::find(rows, *current_) - rows.begin()));
    showAccess();
    grid_.Show(current_ ? std::optional(edit_) : std::nullopt);
  }

  void showAccess() {
    if (current_ ? held_.state() == HeldDay::Free : mayChange())
      access_.showFree();
    else
      access_.show(held_.state() == HeldDay::Locked, names::Attendance, current_ ? current_->recordNumber : 0);
  }

  const View view_;
  const SchoolCalendar& calendar_;
  RowList<StudentDay> active_{activeList, {{"", 0, Align::Left, view_.text}}};
  PeriodGrid grid_;
  RecordAccess access_{{readOnly, Right::PeriodAttendance, "this student", "period attendance", true}};
  HeldDay held_;
  std::optional<StudentDay> current_;
  PeriodEdit edit_;
  bool changed_ = false;
  PeriodGrid::Wish begun_;  // the next number, by a digit that was typed in the grid
  bool isBegun_ = false;    // the same, and nothing has followed yet
  bool isTyped_ = false;    // a number or name, and not added yet
  bool isSeen_ = false;     // whom it has selected
  int pauses_ = 0;
};

std::optional<std::vector<StudentDay>> studentsOfDay(int day) {
  PeriodDay marks;
  if (marks.read(day, false) == Access::Failed) return {};
  std::vector<StudentDay> students;
  for (const auto& [student, row] : marks.rows())
    if (const int recordNumber = MemList_FindStudent(student)) students.push_back({recordNumber, day});
  return students;
}

std::optional<std::vector<StudentDay>> daysOfStudent(int recordNumber) {
  SqlErrorList e;
  std::vector<std::int16_t> numbers;
  if (!SqlSucceeded(SqlFetchMarkedDays_PeriodAttendance(e, numbers, StuRefNumOf(recordNumber)))) {
    WarningBox("Error reading period attendance.");
    return {};
  }
  std::vector<StudentDay> days;
  for (const int day : numbers) days.push_back({recordNumber, day});
  return days;
}

void EditPeriodAttendanceByPeriod(int day, const SchoolCalendar& calendar) {
  if (!mayChange()) WarningBox("You do not have enough privileges to edit Period Attendance.");
  const DlgScope dialog(231);
  DlgItem_SetTextNoFocus(subject, Fmt("%d  %s", day, calendar.text(day, static_cast<int>(Weekday::Whole)).c_str()));
  CellList students = StudentPicker_Fill(offeredList, find, {.doubleClick = add});
  List_SelectRow(students, 0);
  const auto offered = [&]() -> std::optional<StudentDay> {
    if (const int recordNumber = StudentPicker_Selected(students)) return StudentDay{recordNumber, day};
    return {};
  };
  PeriodWindow({.active = [=] { return studentsOfDay(day); },
                .text = [](StudentDay row) { return FormatStudentName_LastFirstM(MemoryList[row.recordNumber]); },
                .offered = offered,
                .typeAhead = [&](ItemId hit) { StudentPicker_TypeAhead(students, find, hit); },
                .select = [&](const std::string& typed) { StudentPicker_Find(students, typed); },
                .isShared =
                    [&](const std::string& typed) {
                      const auto key = [&](int row) { return StudentPicker_Key(students, row); };
                      return Find_IsShared(List_CountRows(students), key, typed);
                    },
                .nonmember = "Student is nonmember for this day. Cannot edit student.",
                .none = "Nobody missed a period.",
                .followOthers = [&] { StudentPicker_FollowOthers(students); }},
               calendar)
      .run(dialog);
}

void EditPeriodAttendanceByStudent(int recordNumber, const SchoolCalendar& calendar) {
  if (!mayChange()) WarningBox(studentBusy + "Cannot edit student now.");
  const DlgScope dialog(232);
  DlgItem_SetTextNoFocus(subject, FormatStudentName_LastFirstM(MemoryList[recordNumber]));
  std::vector<ListColumn<int>> columns = attendance::dayColumns("Day", calendar, attendance::Undated::Blank);
  columns.back().align = Align::Left;
  RowList<int> days(offeredList, std::move(columns), {.doubleClick = add});
  days.Show(attendance::allDayIndexes());
  List_SelectRow(days, 0);
  NumberPicker_Keys(find, offeredList);
  const auto offered = [&]() -> std::optional<StudentDay> {
    if (const int* index = days.Selected()) return StudentDay{recordNumber, *index + 1};
    return {};
  };
  const auto text = [&](StudentDay row) {
    return Fmt("%3d  %-12s", row.day, calendar.text(row.day, static_cast<int>(Weekday::Short)).c_str());
  };
  PeriodWindow({.active = [=] { return daysOfStudent(recordNumber); },
                .text = text,
                .offered = offered,
                .typeAhead = [&](ItemId hit) { NumberPicker_TypeAhead(days, find, hit); },
                .select =
                    [&](const std::string& typed) {
                      const int day = Num_FromText(typed);
                      List_SelectRow(days, day <= SchoolDayCount ? day - 1 : -1);
                    },
                .nonmember = "Student is a nonmember for the requested day. Cannot edit student.",
                .none = "No period was missed."},
               calendar)
      .run(dialog);
}

struct DayOrStudent {
  enum Mode { Student = 1, Day } mode = Student;
  int row = 0, recordNumber = 0, day = 1;
  bool operator==(const DayOrStudent&) const = default;
};

bool ChooseDayOrStudentDialog(DayOrStudent& choice, const SchoolCalendar& calendar) {
  enum : ItemId { dayField = 1102, modes = 2401, date = 2501, studentLabel, dayLabel, studentList = 2601 };
  const DlgScope dialog(166);
  CellList students = StudentPicker_Fill(studentList, find, {.doubleClick = OK});
  List_SetNone(students, "There are no students.");
  List_SelectRow(students, std::min(choice.row, List_CountRows(students) - 1));
  choice.day = calendar.today();
  Fields<DayOrStudent> fields({Field_Radio(modes, 2, &DayOrStudent::mode),
                               Field_Day(dayField, date, &DayOrStudent::day, calendar, choice.day)});
  const auto showMode = [&] {
    const bool byDay = choice.mode == DayOrStudent::Day;
    fields.Show(choice);
    for (const ItemId item : {ItemId{studentLabel}, ItemId{find}}) DlgItem_Show(item, !byDay);
    for (const ItemId item : {dayLabel, dayField, date}) DlgItem_Show(item, byDay);
    DlgItem_SelectText(byDay ? ItemId{dayField} : ItemId{find});
  };
  showMode();
  Win_Show(dialog);
  for (;;) {
    const DayOrStudent::Mode before = choice.mode;
    DlgItem_Enable(OK, choice.mode == DayOrStudent::Day || StudentPicker_Selected(students));
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    // A student's number that was typed as a day keeps nobody from going to the students.
    if (hit == modes || hit == studentList) DlgItem_SetTextNoFocus(dayField, std::to_string(choice.day));
    if (!fields.Accept(hit, choice)) continue;
    StudentPicker_TypeAhead(students, find, hit);
    if (hit == studentList) {
      choice.mode = DayOrStudent::Student;
      DlgItem_SetTextNoFocus(find, "");
    }
    choice.row = std::max(0, List_FirstSelected(students));
    choice.recordNumber = StudentPicker_Selected(students);
    if (choice.mode != before || hit == modes || hit == modes + 1) showMode();
    if (hit == OK && (choice.recordNumber || choice.mode == DayOrStudent::Day)) return true;
  }
}
}  // namespace
}  // namespace periods

void EditPeriodAttendanceCommand() {
  using namespace periods;
  static DayOrStudent choice;
  const std::optional<SchoolCalendar> calendar = ReadReasonsAndCutoffs() ? SchoolCalendar::load() : std::nullopt;
  while (calendar && ChooseDayOrStudentDialog(choice, *calendar))
    if (choice.mode == DayOrStudent::Day)
      EditPeriodAttendanceByPeriod(choice.day, *calendar);
    else
      EditPeriodAttendanceByStudent(choice.recordNumber, *calendar);
}
