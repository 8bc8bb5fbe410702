#include "standards/editors/choosers.h"

#include <numeric>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/codes/test_codes.h"
#include "session/course_table.h"

namespace standards {
namespace {
constexpr int chooserForm = 388;
constexpr ItemId choices = 2601;

std::string numberOf(const int& course) { return std::to_string(course); }
std::string nameOf(const int& course) { return allCourses[course].CourseName.str(); }

using Test = const TestCodeEntry*;  // null: the last row, which tells how to get others
std::string textOf(const Test& test) {
  return test ? Fmt("%s  %s", test->code, test->name) : "Add/remove tests to/from list...";
}

std::vector<Test> offeredTests() {
  constexpr int neverOffered[] = {11, 49};  // families
  std::vector<Test> tests;
  for (const Test test : TestCodeListOrder())
    if (IsTestCodeInUse(test->code) && !std::ranges::count(neverOffered, GetFamilyOfTestCode(test->code)))
      tests.push_back(test);
  tests.push_back(nullptr);
  return tests;
}
}  // namespace

bool SelectCourseDialog(std::vector<int>& numbers, Courses courses) {
  const DlgScope dialog(chooserForm);
  RowList<int> list(choices, {{"Number", 6, Align::Right, numberOf}, {"Course", 0, Align::Left, nameOf}},
                    {.doubleClick = OK});
  if (courses == Courses::Several) List_AllowMore(list);
  std::vector<int> all(CourseCount - 1);
  std::iota(all.begin(), all.end(), 1);
  list.Show(all);
  std::vector<int> selected;
  std::ranges::set_intersection(numbers, all, std::back_inserter(selected));
  if (!selected.empty()) List_SelectRow(list, selected.front() - 1);
  for (const int course : selected) List_SetSelect(list, course - 1, true);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit != OK) continue;
    if (!List_SelectedRows(list).empty()) break;
    WarningBox("Please select a course from the list.");
  }
  numbers.clear();
  for (const int row : List_SelectedRows(list)) numbers.push_back(all[row]);
  std::ranges::sort(numbers);
  return true;
}

const TestCodeEntry* SelectStandardizedTestDialog() {
  const DlgScope dialog(chooserForm);
  Win_SetTitle(dialog, "Select a Standardized Test");
  RowList<Test> list(choices, {{"", 0, Align::Left, textOf}});
  list.Show(offeredTests());
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    const Test* selected = list.Selected();
    if (hit == Cancel) return nullptr;
    if (hit == OK && selected && *selected) return *selected;
    if (hit == OK) WarningBox("Please select a test score from the list.");
    if (hit == choices && selected && !*selected)
      WarningBox(
          "Tests may be added or removed from this list by selecting the Test Scores Selections option from the "
          "Transcripts menu of the Grades module.");
  }
}

}  // namespace standards
