#include "attendance/periods/edit/period_window.h"

#include <algorithm>

#include "attendance/periods/edit/period_grid.h"
#include "attendance/typed_codes.h"
#include "platform/alerts.h"
#include "platform/find_field.h"
#include "session/record_access.h"
#include "session/student_index.h"

namespace periods {
namespace {
enum : ItemId { done = 1061, readOnly = 2511, activeList = 2601 };
enum : ItemId { previous = 561, next, typed, toMarks, takenBack, holderHasLeft };  // hits of keys, and of no item

class PeriodWindow {
 public:
  PeriodWindow(PeriodView view, const SchoolCalendar& calendar) : view_(std::move(view)), calendar_(calendar) {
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
      // Number, Tab, mark, and Backspace to the mark, as in the other windows.
      Dlg_MapKey(Key::Tab, current_ && (isNumber || marked_) ? toMarks : 0, find);
      Dlg_MapKey(Key::Backspace, marked_ && !isNumber ? takenBack : 0, find);
      PeriodGrid::TakeLetters(typing_.IsOpen() ? std::optional(marked_->period) : clicked_);  // of the next name
    } while (accept(Dlg_Modal([this] { return idle(); })) == Then::Stay);
  }

 private:
  ItemId idle() {
    constexpr int pausesUntilFree = 10, pausesOfAMinute = 120;
    isSeen_ = true;
    if (access_.pause()) return holderHasLeft;
    if (++pauses_ % pausesUntilFree == 0 && held_.state() == HeldDay::Locked) {
      held_.release();  // whoever looks, or is called away, keeps nobody from the student
      showAccess();
    }
    if (pauses_ % pausesOfAMinute == 0 && !isTyped_ && view_.followOthers) view_.followOthers();
    return 0;
  }

  // A surname of several, and the user has not paused to see who is selected.
  bool isDoubtful(std::string_view name) const { return !isSeen_ && !Str_IsDigits(name) && !FindField_IsNamed(find); }

  Then accept(ItemId hit) {
    if (hit == holderHasLeft) {
      const auto marks = [this] { return edit_.row(); };
      return changed_ || access_.follow([this] { return lookAgain(); }, marks) ? Then::Stay : Then::Close;
    }
    const std::optional<PeriodGrid::TypedMark> key = grid_.Typed(hit);
    if (key && (!Char_IsDigit(key->key) || (typing_.IsOpen() && key->period == marked_->period)))
      return beginNumber(key->key);
    if (hit == find && Dlg_Event().what == DlgEvent::Changed) return search();
    const bool isBegun = isBegun_;
    if (!endTyping()) return Then::Stay;
    // Also a mark that the one shown has already: it is meant for whom the user has typed.
    if (isTyped_ && PeriodGrid::PeriodOf(hit)) return refuseMark();
    if (isBegun && !isTyped_) {  // a mark was pressed twice by a slip
      DlgItem_SelectText(find);
      if (hit == add) return Then::Stay;
    } else if (isBegun && hit != add && hit != typed) {
      // Of a number with two digits the field has seen only the second one, and does not ask.
      if (addOffered(hit != offeredList) == Then::Close) return Then::Close;
      if (false) return Then::Stay;
    }
    const std::optional<PeriodEdit> edit = grid_.Accept(hit);
    if (key) return isTyped_ ? refuseMark() : typeMark(*key);
    if (hit == done) return save() || discard() ? Then::Close : Then::Stay;
    // A click may be meant for a row that would move.
    if (hit == add || (hit == typed && (Dlg_Event().byKey || !view_.offered()))) return addOffered(hit == typed);
    if (marked_ && (hit == takenBack || hit == PeriodGrid::TakenBack)) marked_->isTakenBack = true;
    if (hit == toMarks) {
      PeriodGrid::Select();
    } else if (hit == takenBack) {  // the next mark takes its place
      PeriodGrid::Select(marked_->period);
    } else if (hit == previous || hit == next || hit == activeList) {
      const int row = List_FirstSelected(active_) + (hit == next) - (hit == previous);
      if (row >= 0 && row < List_CountRows(active_)) return goTo(active_.Rows()[row]);
      show();
    } else if (edit) {
      if (take(*edit)) typing_.Choose();
      clicked_ = PeriodGrid::PeriodOf(hit);
    } else {
      const bool isClick = hit == offeredList && Dlg_Event().what != DlgEvent::Entered;
      if (view_.typeAhead(hit) || isClick) select();
    }
    return Then::Stay;
  }

  Then search() {
    isTyped_ = !Str_Trim(DlgItem_GetText(find)).empty();
    isSeen_ = false;
    view_.typeAhead(find);
    const attendance::TypedCodes::Meaning over = typing_.TypedOver(Str_Trim(DlgItem_GetText(find)));
    if (over.number.empty()) return Then::Stay;
    typing_.End();
    isBegun_ = isTyped_ = false;
    DlgItem_SetText(find, "");
    show();
    DlgItem_Refuse(find, Fmt("\"%s\" has not been added.  The mark %s before it was taken.", over.number.c_str(),
                             over.key.c_str()));
    return Then::Stay;
  }

  void select() {  // by the arrows or a click
    const std::optional<StudentDay> which = view_.offered();
    if (!which) return;
    DlgItem_SetTextNoFocus(find, "");
    isTyped_ = which != current_;
  }

  Then refuseMark() {  // it would go to somebody else
    const std::string typed = Str_Trim(DlgItem_GetText(find));
    const std::optional<StudentDay> selected = typed.empty() ? view_.offered() : std::nullopt;
    const std::string name = selected ? Str_Trim(view_.text(*selected)) : typed;
    show();
    DlgItem_Refuse(find,
                   Fmt("\"%s\" has not been added yet.  Press Return here, and then choose the mark.", name.c_str()));
    return Then::Stay;
  }

  bool take(const PeriodEdit& edit) {  // false: it can't be, and the user knows
    const bool isTaken = mayEdit();
    if (isTaken) {
      edit_ = edit;
      changed_ = true;
    }
    show();
    return isTaken;
  }

  Then typeMark(const PeriodGrid::TypedMark& typed) {
    const bool isAnew = marked_ && marked_->isTakenBack && marked_->period == typed.period;
    const Marked before =
        isAnew ? Marked{typed.period, marked_->former, marked_->changed} : Marked{typed.period, edit_, changed_};
    const std::optional<PeriodEdit> edit = typed.mark ? grid_.Chosen(typed.period, *typed.mark) : std::nullopt;
    if (edit && !take(*edit)) return Then::Stay;
    marked_ = before;
    clicked_.reset();
    DlgItem_SetTextNoFocus(find, "");
    typing_.Type(typed.key, typed.mark.has_value());
    return Then::Stay;
  }

  Then beginNumber(char key) {  // or a name, behind a mark
    DlgItem_SetText(find, std::string(1, key));
    DlgItem_SelectText(find, 1, 1);
    view_.select(std::string(1, key));
    typing_.TypedOver(std::string(1, key));
    isBegun_ = isTyped_ = true;
    return Then::Stay;
  }

  // What was typed has ended, and shows what its first key was. False: the user has been told that it is nothing.
  bool endTyping() {
    using Meaning = attendance::TypedCodes::Meaning;
    const std::string number = std::exchange(isBegun_, false) ? Str_Trim(DlgItem_GetText(find)) : "";
    const Meaning meant = typing_.End(number);
    taken_ = meant.kind == Meaning::Code && !number.empty() ? meant.key : "";
    if (meant.kind != Meaning::None && meant.kind != Meaning::Code) {
      edit_ = marked_->former;
      changed_ = marked_->changed;
      show();
    }
    if (meant.kind == Meaning::NoCode) {
      WarningBox(Refusal_Text(meant.key, Fmt("The marks are 0 to %d.", int{TdyU})));
      return false;
    }
    if (meant.number != number) {
      DlgItem_SetText(find, meant.number);
      view_.select(meant.number);
      isTyped_ = !meant.number.empty();
    }
    if (meant.kind != Meaning::Doubtful) return true;
    DlgItem_Refuse(find, Fmt("It may be the mark %s and then %s, or another number.  Nothing was taken: press Return "
                             "after a mark.",
                             meant.key.c_str(), number.c_str()));
    return false;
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

  Then addOffered(bool byName) {
    const std::optional<StudentDay> which = view_.offered();
    const std::string name = Str_Trim(DlgItem_GetText(find));
    const bool isShared = which && byName && !false && (view_.isShared(name) || isDoubtful(name));
    isTyped_ = false;
    DlgItem_SelectText(find);
    if (!which || isShared) {
      std::string why = isShared ? Find_SharedText(name) : Find_NobodyText(name);
      if (!taken_.empty()) why += Fmt("  The mark %s before it was taken.", taken_.c_str());
      DlgItem_Refuse(find, why);
      return Then::Stay;
    }
    if (std::ranges::count(active_.Rows(), *which)) return goTo(*which);
    if (!mayChangePeriods()) Alert_ReadOnlyRights();
    if (!mayChangePeriods() || !save()) return Then::Stay;
    if (held_.read(*which) == HeldDay::Failed) return Then::Close;
    if (const std::string refusal = refusalToAdd(); refusal.empty()) {
      if (!list(which)) return Then::Close;
      changed_ = true;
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
    if (current_ != held) {
      marked_.reset();
      clicked_.reset();
      typing_.Name();
    }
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
  attendance::TypedCodes typing_{
      [this](const std::string& typed) { return view_.likelihood(typed, current_.value_or(StudentDay{})); }};
  struct Marked {
    int period = 0;
    PeriodEdit former;
    bool changed = false;
    bool isTakenBack = false;  // for another mark
  };
  std::optional<Marked> marked_;  // by the last typed mark of the current one, and what was there before
  std::optional<int> clicked_;    // the period of a mark or reason that was clicked last: a letter there is a name's
  std::string taken_;             // the mark before the number that has just ended, which may have corrected it
  bool isBegun_ = false;          // the next number, in the grid
  bool isTyped_ = false;          // a number or name, or a row was selected for it, and not added yet
  int pauses_ = 0;
  bool isSeen_ = false;  // whom it has selected
};
}  // namespace

void RunPeriodWindow(Dialog dialog, PeriodView view, const SchoolCalendar& calendar) {
  PeriodWindow(std::move(view), calendar).run(dialog);
}
}  // namespace periods
