#include "grades/comments/comments_window.h"

#include <algorithm>
#include <numeric>

#include "grades/comments/teacher_comments.h"
#include "grades/editing_lock.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "reports/table_report.h"
#include "session/admin_info.h"
#include "session/preferences.h"
#include "session/subject_access.h"
#include "students/student_picker.h"

namespace {
constexpr ItemId commentList = 2601, textField = 1101, printButton = 1061, saveButton = 1062, readOnlyMark = 2702;
constexpr ItemId nextComment = 551;  // a hit of a key
constexpr int sizeSlot = 4, longest = StudentCommentTexts::value_type::Max;

class Window {
 public:
  explicit Window(grades::EditingLock& lock) : lock_(lock) {
    std::vector<int> numbers(texts_.size() - 1);
    std::iota(numbers.begin(), numbers.end(), 1);
    list_.Show(std::move(numbers));
    const auto free = std::ranges::find_if(texts_.begin() + 1, texts_.end(), [](auto& text) { return text.empty(); });
    const bool isNew = lock_.held() && free != texts_.end();  // who types at once adds a comment, and replaces none
    List_SelectRow(list_, isNew ? static_cast<int>(free - texts_.begin()) - 1 : 0);
    DlgItem_LimitText(textField, longest);
    NumberPicker_Keys(textField);
    Dlg_MapKey(Key::Return, nextComment, textField);
    showSelected();
    DlgItem_SelectText(textField);
  }

  void run() {
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    do {
      DlgItem_Enable(saveButton, changed_);
    } while (handle(Dlg_Modal([this] { return access_.idle(); })) == Then::Stay);
  }

 private:
  std::vector<ListColumn<int>> columns() const {
    return {{"#", 3, Align::Right, [](int number) { return std::to_string(number); }},
            {"Comment", longest + 8, Align::Left, [this](int number) { return texts_[number].str(); }}};
  }

  Then handle(ItemId hit) {
    const DlgEvent::What what = Dlg_Event().what;
    if (hit == SubjectAccess::OthersHaveLeft) return access_.takeOver() ? showAgain() : Then::Stay;
    if (hit == nextComment) List_SelectNext(list_);
    if (hit == textField && what == DlgEvent::Changed) {
      takeText();
    } else if (hit == commentList || hit == nextComment || NumberPicker_Step(list_, textField, hit)) {
      showSelected();
      if (hit != commentList || what != DlgEvent::KeyPress) DlgItem_SelectText(textField);
    } else if (hit == printButton) {
      print();
    } else if (hit == saveButton) {
      save();
    } else if (hit == OK && AskSaveChanges(changed_, [this] { return save(); }) != Leaving::Stay) {
      return Then::Close;
    }
    return Then::Stay;
  }

  Then showAgain() {
    if (!LoadStudentComments()) return Then::Close;
    texts_ = CurrentAdminInfo->StudentComments;
    DlgItem_Redraw(commentList);
    showSelected();
    return Then::Stay;
  }

  void showSelected() {
    if (const int* number = list_.Selected()) shown_ = *number;
    DlgItem_SetTextNoFocus(textField, texts_[shown_]);
  }

  void takeText() {
    if (!lock_.held()) {
      access_.refuse();
      showSelected();
      return;
    }
    texts_[shown_] = DlgItem_GetText(textField);
    changed_ = true;
    DlgItem_Redraw(commentList);
  }

  bool save() {
    changed_ = !lock_.save([this] { return SaveComments(texts_); });
    return !changed_;
  }

  void print() const {
    TableReport<int> report(columns(),
                            {.name = "Comments", .titles = {"  Teacher comments available for student grading."}});
    report.add(list_.Rows());
    report.print();
  }

  grades::EditingLock& lock_;
  StudentCommentTexts texts_ = CurrentAdminInfo->StudentComments;
  int shown_ = 1;  // the number of the comment in the field
  bool changed_ = false;
  const DlgScope dialog_{223};
  SubjectAccess access_{
      {readOnlyMark, Right::Grades, "the comments", "comments"}, names::SysInfo_Comments, lock_.held(), [this] {
        return lock_.takeIfFree();
      }};
  RowList<int> list_{commentList, columns()};
};
}  // namespace

void EditCommentsWindow() {
  grades::EditingLock lock("the comments", LockCommentsForEditing);
  if (LoadStudentComments()) Window(lock).run();
}
