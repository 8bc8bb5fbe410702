#include "scheduling/registration/course_choice_dialog.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/last_choice.h"
#include "platform/lists.h"
#include "platform/typed_number.h"
#include "scheduling/course_columns.h"

namespace {
constexpr int form = 124;
constexpr ItemId sequential = 2401, single = 2402, from = 1101, to = 1102, number = 1103, add = 1061, takeOut = 1062,
                 list = 2601;

int numberIn(ItemId field) {  // 0: no course number
  return Num_FromTyped(DlgItem_GetText(field), {0, CourseCount - 1}).value_or(0);
}

std::optional<int> courseIn(ItemId field) {  // none: refused
  if (const int course = numberIn(field)) return course;
  DlgItem_Refuse(field, scheduling::CourseNumberExpected());
  return {};
}

std::optional<std::vector<int>> typedRange() {
  const std::optional<int> first = courseIn(from), last = first ? courseIn(to) : first;
  if (!last) return {};
  std::vector<int> courses;
  for (int course = std::min(*first, *last); course <= std::max(*first, *last); ++course) courses.push_back(course);
  return courses;
}

void showMode(bool isRange) {
  for (const ItemId item : {from, to}) DlgItem_Show(item, isRange);
  for (const ItemId item : {number, add, takeOut}) DlgItem_Show(item, !isRange);
  DlgItem_Enable(list, !isRange);
  DlgItem_SelectText(isRange ? from : number);
}

bool addTyped(RowList<int>& chosen) {  // false: refused
  const std::optional<int> course = courseIn(number);
  if (!course) return false;
  std::vector<int> courses = chosen.Rows();
  if (std::ranges::count(courses, *course)) {
    DlgItem_Refuse(number, Fmt("Course %d is in the list already.", *course));
    return false;
  }
  courses.push_back(*course);
  chosen.Show(courses);
  List_SelectRow(chosen, static_cast<int>(courses.size()) - 1);
  DlgItem_SetText(number, "");
  DlgItem_SelectText(number);
  return true;
}

bool areAdded(const std::vector<int>& chosen) {
  return !chosen.empty() && (DlgItem_GetText(number).empty() || std::ranges::count(chosen, numberIn(number)));
}

void removeSelected(RowList<int>& chosen) {
  const int row = List_FirstSelected(chosen);
  std::vector<int> courses = chosen.Rows();
  courses.erase(courses.begin() + row);
  chosen.Show(courses);
  List_SelectRow(chosen, std::min(row, static_cast<int>(courses.size()) - 1));
  DlgItem_SetTextNoFocus(number, "");  // OK would add it again
}
}  // namespace

std::optional<std::vector<int>> CourseChoiceDialog(std::string_view title) {
  const DlgScope dialog(form);
  Win_SetTitle(dialog, title);
  RowList<int> chosen(list, {scheduling::CourseNumberColumn(), scheduling::CourseNameColumn()});
  bool isRange = LastChoice(sequential) == sequential;
  Radio_Check(sequential, isRange ? 1 : 2);
  showMode(isRange);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(takeOut, chosen.Selected() != nullptr);
    // Return adds the number that was typed; one more Return is OK.
    Dlg_MapKey(Key::Return, DlgItem_GetText(number).empty() ? 0 : add, number);
    switch (const ItemId hit = Dlg_Modal()) {
      case Cancel: return {};
      case sequential:
      case single:
        isRange = hit == sequential;
        if (isRange) chosen.Show({});
        showMode(isRange);
        break;
      case number:
        if (Dlg_Event().what == DlgEvent::Changed) DlgItem_Enable(add);
        break;
      case list:
        if (!chosen.Selected()) break;
        DlgItem_SetTextNoFocus(number, std::to_string(*chosen.Selected()));
        DlgItem_Enable(add, false);
        break;
      case add: addTyped(chosen); break;
      case takeOut: removeSelected(chosen); break;
      case OK:
        LastChoice(0) = isRange ? sequential : single;
        if (!isRange && !areAdded(chosen.Rows()) && !addTyped(chosen)) break;
        if (auto courses = isRange ? typedRange() : chosen.Rows()) {
          std::ranges::sort(*courses);
          return courses;
        }
    }
  }
}
