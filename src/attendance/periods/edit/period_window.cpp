#include "attendance/periods/edit/period_window.h"

#include <algorithm>

#include "attendance/periods/edit/period_grid.h"
#include "platform/alerts.h"
#include "platform/find_field.h"
#include "platform/list_codes.h"
#include "session/record_access.h"
#include "session/student_index.h"
#include "students/windows/student_picker.h"

namespace periods {
namespace {
enum : ItemId { done = 1061, readOnly = 2511, activeList = 2601 };
enum : ItemId { previous = 561, next, returned, named, holderHasLeft };  // hits of keys, and of no item

// Student or day, Return, mark, Return.
class PeriodWindow {
 public:
  PeriodWindow(PeriodView view, const SchoolCalendar& calendar) : view_(std::move(view)), calendar_(calendar) {
    List_SetNone(active_, view_.none);
    for (const ItemId from : std::initializer_list<ItemId>{find, done}) {
      Dlg_MapKey(Key::PageUp, previous, from);
      Dlg_MapKey(Key::PageDown, next, from);
    }
    Dlg_MapKey(Key::Return, returned);
    FindField_Settle(find, named, offeredList);
    List_LeadOn(active_);
  }

  void run(Dialog dialog) {
    if (!list({})) return;
    if (!active_.Rows().empty() && look(active_.Rows().front()) == Then::Close) return;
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
    constexpr int pausesUntilFree = 10, pausesOfAMinute = 120;
    if (access_.pause()) return holderHasLeft;
    if (++pauses_ % pausesUntilFree == 0 && held_.state() == HeldDay::Locked) {
      held_.release();  // whoever looks, or is called away, keeps nobody from the student
      showAccess();
    }
    if (pauses_ % pausesOfAMinute == 0 && !isPicked_ && view_.followOthers) view_.followOthers();
    return 0;
  }

  Then accept(ItemId hit) {
    if (hit == holderHasLeft) {
      const auto marks = [this] { return edit_.row(); };
      return changed_ || access_.follow([this] { return lookAgain(); }, marks) ? Then::Stay : Then::Close;
    }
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
    if (hit == add || (isPicked_ && (choice || hit == returned))) {
      if (addOffered() == Then::Close) return Then::Close;
      if (current_ != view_.offered()) return Then::Stay;  // the user knows why
    }
    if (hit == add || hit == returned) goOn();
    if (choice) choose(*choice);
    return Then::Stay;
  }

  Then name() {
    if (view_.offered()) return NamePicker_IsMeant(find) ? addOffered() : Then::Stay;
    DlgItem_Refuse(find, Find_NobodyText(Str_Trim(DlgItem_GetText(find))));
    return Then::Stay;
  }

  void goOn() const {
    if (!isDue_)
      DlgItem_SelectText(find);
    else if (!PeriodGrid::HasCursor())
      PeriodGrid::GoTo();
  }

  void choose(const PeriodGrid::Choice& choice) {
    const PeriodEdit::Entry entry = edit_.at(choice.period).value_or(PeriodEdit::Entry{});
    PeriodEdit edit = edit_;
    if (!choice.mark && entry.mark != Pres) edit.setReason(choice.period, choice.reason);
    if (choice.mark && choice.mark->mark) edit.choose(choice.period, *choice.mark->mark);
    if (edit != edit_ && mayEdit()) {
      edit_ = edit;
      changed_ = true;
    }
    show();
    if (choice.mark && !choice.mark->mark) return refuseCode(*choice.mark);
    isDue_ = false;
    if (!Dlg_Event().byKey) DlgItem_SelectText(find);
  }

  static bool discard() {
    return Alert_Question(Alert::YesNo, {"The changes could not be saved.  Close without them?"}) == Answer::Yes;
  }

  bool mayEdit() {  // false: what is shown is what is stored now, and the user knows
    if (held_.state() == HeldDay::Locked || changed_) return true;
    if (!mayChangePeriods()) {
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
    isPicked_ = false;
    isDue_ = true;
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

  bool lookAgain() {  // while others have the student, all stays where the user reads it
    const HeldDay::State state = held_.look(*current_);
    if (state == HeldDay::Failed) return false;
    const PeriodEdit stored(held_.row());
    if (state != HeldDay::StudentBusy || stored.row() != edit_.row()) {
      edit_ = stored;
      grid_.Show(edit_);
    }
    showAccess();
    return true;
  }

  Then addOffered() {
    const std::optional<StudentDay> which = view_.offered();
    isPicked_ = false;
    DlgItem_SetTextNoFocus(find, "");
    if (!which) return Then::Stay;
    if (std::ranges::count(active_.Rows(), *which)) return goTo(*which);
    if (!mayChangePeriods()) Alert_ReadOnlyRights();
    if (!mayChangePeriods() || !save()) return Then::Stay;
    if (held_.read(*which) == HeldDay::Failed) return Then::Close;
    if (const std::string refusal = refusalToAdd(); refusal.empty()) {
      if (!list(which)) return Then::Close;
      changed_ = isDue_ = true;
    } else {
      ReleaseRows();
      WarningBox(Str_Trim(view_.text(*which)) + "\n\n" + refusal);  // he was typed, and is not listed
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
    if (current_ ? held_.state() == HeldDay::Free : mayChangePeriods())
      access_.showFree();
    else
      access_.show(held_.state() == HeldDay::Locked, names::Attendance, current_ ? current_->recordNumber : 0);
  }

  const PeriodView view_;
  const SchoolCalendar& calendar_;
  RowList<StudentDay> active_{activeList, {{"", 0, Align::Left, view_.text}}};
  PeriodGrid grid_;
  RecordAccess access_{{readOnly, Right::PeriodAttendance, "this student", "period attendance", true}};
  HeldDay held_;
  std::optional<StudentDay> current_;
  PeriodEdit edit_;
  bool changed_ = false;
  bool isPicked_ = false;  // in the second list by an arrow or a click, and not added yet
  bool isDue_ = false;     // a mark of the current one
  int pauses_ = 0;
};
}  // namespace

void RunPeriodWindow(Dialog dialog, PeriodView view, const SchoolCalendar& calendar) {
  PeriodWindow(std::move(view), calendar).run(dialog);
}
}  // namespace periods
