#include "scheduling/registration/courses_to_add_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"
#include "scheduling/all_courses_list.h"
#include "scheduling/edited_courses.h"
#include "session/preferences.h"
#include "session/rights.h"

namespace {
constexpr int form = 210, sizeSlot = 7, highestGrade = 12;
constexpr ItemId done = 1, save = 1061, changeOrder = 1062, list = 2601;
constexpr std::int16_t allGrades = (1 << (highestGrade + 1)) - 1;

CourseOrder order = CourseOrder::Number;  // from one opening to the next

bool isOffered(int course, int grade) { return allCourses[course].GradeLevelFlag >> grade & 1; }

std::vector<EditColumn<int>> columns() {
  std::vector<EditColumn<int>> all = {Cell_Shown(scheduling::CourseNameColumn("Course Name")),
                                      Cell_Shown(scheduling::CourseNumberColumn("#"))};
  for (int grade = highestGrade; grade >= 0; --grade)
    all.push_back(Cell_Check<int>(
        {std::to_string(grade), 3, Align::Center, [=](int course) { return isOffered(course, grade) ? "1" : "0"; }},
        [=](int course, const std::string&) {
          allCourses[course].GradeLevelFlag ^= 1 << grade;
          return "";
        }));
  return all;
}

void turnWholeRow(EditList<int>& grid) {
  const int row = List_FirstSelected(grid);
  if (row < 0) return;
  const int course = grid.rows[row];
  allCourses[course].GradeLevelFlag = isOffered(course, highestGrade) ? 0 : allGrades;
  grid.changed = true;
  DlgItem_Redraw(list);
}

void showInOrder(EditList<int>& grid) {  // the selected course stays so; at first it is one with a name
  const int selected = grid.selected < 0 ? 0 : grid.rows[grid.selected];
  grid.Show(BuildCourseSortIndex(order));
  const auto found = std::ranges::find(grid.rows, selected);
  const int row =
      found == grid.rows.end() ? scheduling::RowOfFirstNamed(grid.rows) : static_cast<int>(found - grid.rows.begin());
  List_StartAt(grid, row);
  grid.Open({row, 0});
}
}  // namespace

void CoursesToAddWindow() {
  scheduling::EditedCourses table;
  if (!MayChange(Right::Schedules) || !table.open()) return;
  const DlgScope dialog(form);
  EditList<int> grid(list, columns());
  showInOrder(grid);
  Win_RememberSize(dialog, Preferences.WindowGrowth[sizeSlot]);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(save, grid.changed);
    const ItemId hit = Dlg_Modal();
    if (hit == list && Dlg_Event().what == DlgEvent::DoubleClick)
      turnWholeRow(grid);
    else
      grid.Accept(hit);
    if (hit == changeOrder) {
      order = order == CourseOrder::Number ? CourseOrder::Name : CourseOrder::Number;
      showInOrder(grid);
    } else if (hit == save && table.save()) {
      grid.changed = false;
      if (!table.open()) return;
    } else if (hit == done && AskSaveChanges(grid.changed, [&] { return table.save(); }) != Leaving::Stay) {
      return;
    }
  }
}
