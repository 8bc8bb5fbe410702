#include "scheduling/registration/courses_to_add_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"
#include "scheduling/all_courses_list.h"
#include "scheduling/course_draft.h"
#include "session/preferences.h"
#include "session/rights.h"

namespace {
constexpr int form = 210, sizeSlot = 7, highestGrade = 12;
constexpr ItemId done = 1, save = 1061, changeOrder = 1062, list = 2601, readOnly = 2702;
constexpr std::int16_t allGrades = (1 << (highestGrade + 1)) - 1;

CourseOrder order = CourseOrder::Number;  // kept from one opening to the next

bool isOffered(const NewCoursesStruct& course, int grade) { return course.GradeLevelFlag >> grade & 1; }

std::vector<EditColumn<int>> columns(std::vector<NewCoursesStruct>& courses) {
  std::vector<EditColumn<int>> all = {Cell_Shown(scheduling::CourseNameColumn("Course Name")),
                                      Cell_Shown(scheduling::CourseNumberColumn("#"))};
  for (int grade = highestGrade; grade >= 0; --grade)
    all.push_back(Cell_Check<int>({std::to_string(grade), 3, Align::Center,
                                   [=, &courses](int course) { return isOffered(courses[course], grade) ? "1" : "0"; }},
                                  [=, &courses](int course, const std::string&) {
                                    courses[course].GradeLevelFlag ^= 1 << grade;
                                    return "";
                                  }));
  return all;
}

void turnWholeRow(const EditList<int>& grid, std::vector<NewCoursesStruct>& courses) {
  const int row = List_FirstSelected(grid);
  if (row < 0) return;
  NewCoursesStruct& course = courses[grid.rows[row]];
  course.GradeLevelFlag = isOffered(course, highestGrade) ? 0 : allGrades;
}

void showInOrder(EditList<int>& grid) {  // keeps the course selected; at first, it is one with a name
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
  scheduling::CourseDraft courses(scheduling::CourseTable());
  if (!MayChange(Right::Schedules) || !courses.open()) return;
  const DlgScope dialog(form);
  EditList<int> grid(list, columns(courses.now));
  courses.showAccess(readOnly);
  showInOrder(grid);
  Win_RememberSize(dialog, Preferences.WindowGrowth[sizeSlot]);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(save, courses.changed());
    const ItemId hit = Dlg_Modal();
    if (hit == list && Dlg_Event().what == DlgEvent::DoubleClick)
      turnWholeRow(grid, courses.now);
    else
      grid.Accept(hit);
    if (courses.changed()) courses.take();
    if (hit == changeOrder) {
      order = order == CourseOrder::Number ? CourseOrder::Name : CourseOrder::Number;
      showInOrder(grid);
    } else if (hit == save) {
      courses.save();
    } else if (hit == done && AskSaveChanges(courses.changed(), [&] { return courses.save(); }) != Leaving::Stay) {
      return;
    }
    DlgItem_Redraw(list);
  }
}
