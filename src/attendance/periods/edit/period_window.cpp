#include "attendance/periods/edit/period_window.h"

#include <algorithm>

#include "attendance/kept_dates.h"
#include "attendance/periods/edit/period_grid.h"
#include "platform/alerts.h"
#include "platform/find_field.h"
#include "platform/list_codes.h"
#include "platform/user_turn.h"
#include "session/read_only.h"
#include "session/student_index.h"
#include "students/windows/student_picker.h"

namespace periods {
namespace {
enum : ItemId { done = 1061, readOnly = 2511, activeList = 2601 };
enum : ItemId { previous = 561, next, returned, named };  // hits of keys, and of no item

// Each entry: student or day, Return, mark, Return.
class PeriodWindow {
 public:
  PeriodWindow(PeriodView view, const SchoolCalendar& calendar) : view_(std::move(view)), calendar_(calendar) {
    List_SetNone(active_, view_.none);
    Dlg_MapKey(Key::PageUp, previous);
    Dlg_MapKey(Key::PageDown, next);
    Dlg_MapKey(Key::Return, returned);
    FindField_Settle(find, named, offeredList);
    List_LeadOn(active_);
    ReadOnly_Show(readOnly, ReadOnly_ByRight(Right::PeriodAttendance, "period attendance"));
  }

  void run(Dialog dialog) {
    if (!list({})) return;
    if (!active_.Rows().empty() && open(active_.Rows().front()) == Then::Close) return;
    show();
    Win_Show(dialog);
    DlgItem_SelectText(find);
    do {
      DlgItem_Enable(add, view_.offered().has_value());
      Dlg_MapKey(Key::Tab, isDue_ ? returned : 0, find);
    } while (accept(Dlg_Modal([this] { return idle(); })) == Then::Stay);
  }

 private:
  ItemId idle() {
    constexpr int pausesOfAMinute = 120;
    if (!calendar_.isOfToday()) return done;
    if (++pauses_ % pausesOfAMinute == 0 && !isPicked_ && view_.followOthers) view_.followOthers();
    return 0;
  }

  Then accept(ItemId hit) {
    if (hit == done) return save() || discard() ? Then::Close : Then::Stay;
    if (hit == named) return name();
    const bool isForMarks = Dlg_Event().what == DlgEvent::Entered && (hit == activeList || hit == offeredList);
    if (isForMarks) PeriodGrid::GoTo();
    if (isForMarks) return Then::Stay;
    if (hit == previous || hit == next || hit == activeList) {
      const int row = List_FirstSelected(active_) + (hit == next) - (hit == previous);
      if (row >= 0 && row < List_CountRows(active_)) return goTo(active_.Rows()[row]);
      show();
    }
    if (view_.typeAhead(hit) || hit == offeredList) isPicked_ = hit != find;
    if (hit == offeredList) DlgItem_SetTextNoFocus(find, "");
    const std::optional<PeriodGrid::Choice> choice = grid_.Accept(hit);
    const bool isFirst = !current_ && hit == offeredList && Dlg_Event().what == DlgEvent::Hit;  // marks are gray
    if (hit == add || isFirst || (isPicked_ && (choice || hit == returned))) {
      if (addOffered() == Then::Close) return Then::Close;
      if (current_ != view_.offered()) return Then::Stay;  // the user knows why
    }
    if (hit == add || hit == returned) goOn();
    if (choice) choose(*choice);
    return Then::Stay;
  }

  Then name() {
    if (!view_.offered()) DlgItem_Refuse(find, Find_NobodyText(Str_Trim(DlgItem_GetText(find))));
    if (!view_.offered() || !NamePicker_IsMeant(find)) return Then::Stay;
    const unsigned turn = User_Turn();
    const Then then = addOffered();
    if (turn != User_Turn() && current_ == view_.offered()) goOn();  // a question swallowed the key that does this
    return then;
  }

  void goOn() const {
    if (!isDue_)
      DlgItem_SelectText(find);
    else if (!PeriodGrid::HasCursor())
      PeriodGrid::GoTo();
  }

  void choose(const PeriodGrid::Choice& choice) {
    PeriodEdit& marks = student_->now.marks;
    const PeriodEdit::Entry entry = marks.at(choice.period).value_or(PeriodEdit::Entry{});
    if (!choice.mark && entry.mark != Pres) marks.setReason(choice.period, choice.reason);
    if (choice.mark && choice.mark->mark) marks.choose(choice.period, *choice.mark->mark);
    if (student_->changed()) student_->take();
    show();
    if (choice.mark && !choice.mark->mark) return refuseCode(*choice.mark);
    isDue_ = false;
    if (!Dlg_Event().byKey) DlgItem_SelectText(find);
  }

  static bool discard() {
    return Alert_Question(Alert::YesNo, {"The changes could not be saved.  Close without them?"}) == Answer::Yes;
  }

  bool save() {
    if (!student_ || !student_->changed()) return true;
    if (!KeepsDates(calendar_, {current_->day})) return false;
    student_->now.code = chosenCode(*current_, student_->stored(), student_->now.marks, marks_, calendar_);
    student_->save();
    return !student_->changed();  // also if the user keeps what others have stored
  }

  Then goTo(StudentDay which) {
    isPicked_ = false;
    isDue_ = true;
    const bool isBegun = which == current_ && student_->held();  // otherwise shows the latest data
    if (!isBegun && save() && open(which) == Then::Close) return Then::Close;
    show();
    return Then::Stay;
  }

  Then open(StudentDay which) { return read(which) && list(which) ? Then::Stay : Then::Close; }

  bool read(StudentDay which) {
    student_.emplace(kindOf(which, marks_, calendar_));
    if (!student_->open()) return false;
    student_->showAccess(readOnly);
    return true;
  }

  Then addOffered() {
    const std::optional<StudentDay> which = view_.offered();
    isPicked_ = false;
    DlgItem_SetTextNoFocus(find, "");
    if (!which) return Then::Stay;
    if (std::ranges::count(active_.Rows(), *which)) return goTo(*which);
    if (!MayChange(Right::PeriodAttendance)) Alert_ReadOnlyRights();
    if (!MayChange(Right::PeriodAttendance) || !save()) return Then::Stay;
    if (!read(*which)) return Then::Close;
    if (const std::string refusal = refusalToAdd(); refusal.empty()) {
      if (!list(which)) return Then::Close;
      isDue_ = true;
    } else {
      WarningBox(Str_Trim(view_.text(*which)) + "\n\n" + refusal);  // it was typed, and is not listed
      if (current_ && open(*current_) == Then::Close) return Then::Close;
    }
    show();
    return Then::Stay;
  }

  std::string refusalToAdd() const {
    if (!isMemberDay(student_->stored().code)) return view_.nonmember;
    return marks_.hasRoomFor(student_->stored().marks.row().StuRefNum)
               ? ""
               : "IO Error. No more room for data for this day.";
  }

  // The one being edited is listed even without a mark.
  bool list(std::optional<StudentDay> edited) {
    std::optional<std::vector<StudentDay>> rows = view_.active();
    if (!rows) return false;
    if (edited && !std::ranges::count(*rows, *edited)) rows->push_back(*edited);
    std::ranges::sort(*rows, [](StudentDay a, StudentDay b) {
      return a.recordNumber == b.recordNumber ? a.day < b.day : CompareStudents_Name(a.recordNumber, b.recordNumber);
    });
    active_.Show(std::move(*rows));
    current_ = edited;
    return true;
  }

  void show() {
    const std::vector<StudentDay>& rows = active_.Rows();
    if (current_) List_SelectRow(active_, static_cast<int>(std::ranges::find(rows, *current_) - rows.begin()));
    grid_.Show(current_ ? std::optional(student_->now.marks) : std::nullopt);
  }

  const PeriodView view_;
  const SchoolCalendar& calendar_;
  RowList<StudentDay> active_{activeList, {{"", 0, Align::Left, view_.text}}};
  PeriodGrid grid_;
  std::optional<StudentDay> current_;
  std::optional<Draft<StudentPeriods>> student_;  // the current one
  PeriodDay marks_;                               // of all students on that day
  bool isPicked_ = false;                         // in the second list by an arrow or a click, and not added yet
  bool isDue_ = false;                            // for a mark of the current one
  int pauses_ = 0;
};
}  // namespace

void RunPeriodWindow(Dialog dialog, PeriodView view, const SchoolCalendar& calendar) {
  PeriodWindow(std::move(view), calendar).run(dialog);
}
}  // namespace periods
