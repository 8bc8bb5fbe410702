#include "grades/comments/comments_window.h"

#include <algorithm>
#include <numeric>

#include "grades/comments/teacher_comments.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/renaming_question.h"
#include "reports/table_report.h"
#include "session/admin_info.h"
#include "session/draft.h"
#include "session/preferences.h"
#include "students/windows/student_picker.h"

namespace {
constexpr ItemId commentList = 2601, textField = 1101, printButton = 1061, saveButton = 1062, readOnlyMark = 2702;
constexpr ItemId nextComment = 551;  // Return in textField
constexpr int sizeSlot = 4, longest = StudentCommentTexts::value_type::Max;

class Window {
 public:
  explicit Window(Draft<StudentCommentTexts>& comments) : comments_(comments) {
    std::vector<int> numbers(comments.now.size() - 1);
    std::iota(numbers.begin(), numbers.end(), 1);
    list_.Show(std::move(numbers));
    selectFree();
    comments.showAccess(readOnlyMark);
    DlgItem_LimitText(textField, longest);
    NumberPicker_Keys(textField);
    Dlg_MapKey(Key::Return, nextComment, textField);
    showSelected();
    DlgItem_SelectText(textField);
  }

  void run() {
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    do { DlgItem_Enable(saveButton, comments_.changed()); } while (handle(Dlg_Modal()) == Then::Stay);
  }

 private:
  std::vector<ListColumn<int>> columns() const {
    return {{"#", 3, Align::Right, [](int number) { return std::to_string(number); }},
            {"Comment", longest + 8, Align::Left, [this](int number) { return comments_.now[number].str(); }}};
  }

  Then handle(ItemId hit) {
    const DlgEvent::What what = Dlg_Event().what;
    if (hit != textField && !renaming_.mayBecome(comments_.stored()[shown_], comments_.now[shown_])) {
      comments_.now[shown_] = comments_.stored()[shown_];
      showSelected();
      DlgItem_SelectText(textField);
    } else if (hit == textField && what == DlgEvent::Changed) {
      takeText();
    } else if (hit == nextComment) {
      const int before = shown_;
      List_SelectNext(list_);
      showSelected();
      if (shown_ == before)
        Dlg_GoOn(Key::Return);  // end of the list
      else
        DlgItem_SelectText(textField);
    } else if (hit == commentList || NumberPicker_Step(list_, textField, hit)) {
      showSelected();
      if (hit != commentList || what != DlgEvent::KeyPress) DlgItem_SelectText(textField);
    } else if (hit == printButton) {
      print();
    } else if (hit == saveButton) {
      save();
    } else if (hit == OK && AskSaveChanges(comments_.changed(), [this] { return save(); }) != Leaving::Stay) {
      return Then::Close;
    }
    return Then::Stay;
  }

  void selectFree() {  // typing right away adds a comment and replaces none
    const StudentCommentTexts& texts = comments_.now;
    const auto free = std::ranges::find_if(texts.begin() + 1, texts.end(), [](auto& text) { return text.empty(); });
    List_SelectRow(list_, free == texts.end() ? 0 : static_cast<int>(free - texts.begin()) - 1);
  }

  void showAgain() {
    DlgItem_Redraw(commentList);
    if (DlgItem_GetText(textField) == comments_.now[shown_].view()) return;  // the caret stays
    showSelected();
    DlgItem_SelectText(textField);
  }

  void showSelected() {
    if (const int* number = list_.Selected()) shown_ = *number;
    DlgItem_SetTextNoFocus(textField, comments_.now[shown_]);
  }

  void takeText() {
    const bool wasFree = comments_.now[shown_].empty();
    if (!comments_.take()) {
      if (wasFree && !comments_.now[shown_].empty()) selectFree();
      return showAgain();
    }
    comments_.now[shown_] = DlgItem_GetText(textField);
    DlgItem_Redraw(commentList);
  }

  bool save() {
    const bool saved = comments_.save();
    showAgain();
    return saved;
  }

  void print() const {
    TableReport<int> report(columns(),
                            {.name = "Comments", .titles = {"  Teacher comments available for student grading."}});
    report.add(list_.Rows());
    report.print();
  }

  Draft<StudentCommentTexts>& comments_;
  RenamingQuestion renaming_{"comments"};
  int shown_ = 1;  // the number of the comment in the field
  const DlgScope dialog_{223};
  RowList<int> list_{commentList, columns()};
};
}  // namespace

void EditCommentsWindow() {
  const auto read = [](bool) -> std::optional<StudentCommentTexts> {
    if (!LoadStudentComments()) return {};
    return CurrentAdminInfo->StudentComments;
  };
  Draft<StudentCommentTexts> comments({.what = "the comments",
                                       .right = Right::Grades,
                                       .tables = {&names::SysInfo_Comments},
                                       .read = read,
                                       .write = [](auto& edited, auto&) { return SaveComments(edited); }});
  if (comments.openToChange()) Window(comments).run();
}
