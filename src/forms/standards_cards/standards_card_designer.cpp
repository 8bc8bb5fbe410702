#include "forms/standards_cards/standards_card_designer.h"

#include <algorithm>

#include "forms/designer/form_designer.h"
#include "forms/designer/form_grids.h"
#include "forms/designer/item_choosers.h"
#include "session/course_table.h"
#include "standards/sb_definitions.h"

using namespace forms;

namespace {
enum : int {
  Benchmark = 21,
  BenchmarkResult,
  BenchmarkComment,
  Standard,
  StandardResult,
  StandardComment,
  Attendance,
  QuartersGrid,
  TrimestersGrid,
  CourseName,
  CourseGrade,
  CourseTeacher,
  CourseComment
};

bool askDefinition(const Form& form, FormItem& item) {
  item.sb.isStandard = item.kind >= Standard;
  const bool nameAlone = item.kind == Benchmark || item.kind == Standard;
  return PickSBReference(*form.definitions, item.sb, nameAlone ? SBAsk::Name : SBAsk::Result);
}

bool askAttendance(const Form&, FormItem& item) {
  return PickAttendanceCriteria(item.attendance, WholeYear::NotOffered);
}

bool askCourses(const Form&, FormItem& item) {
  if (item.kind == CourseGrade) return PickCourses(item.courses, GradeTerm::Asked, "Select A Course(s) and Grade");
  if (item.kind == CourseComment) return PickCourses(item.courses, GradeTerm::Asked, "Select A Course(s) and Comment");
  return PickCourses(item.courses, GradeTerm::NotAsked, "Select A Course(s)");
}

bool isName(const FormItem& item) { return item.kind == Benchmark || item.kind == Standard || item.kind == CourseName; }
// The kinds above are in the order of their sorts: benchmarks, standards, attendance, courses.
bool isOfSameSort(const FormItem& a, const FormItem& b) {
  const auto sort = [](const FormItem& i) {
    return (i.kind >= Benchmark) + (i.kind >= Standard) + (i.kind >= Attendance) + (i.kind >= CourseName);
  };
  return sort(a) == sort(b);
}

constexpr auto definitionIds = {&SBKey::area, &SBKey::standard, &SBKey::group, &SBKey::benchmark};
bool isOfSame(const FormItem& a, const FormItem& b) {  // the same benchmark, standard or courses
  return isOfSameSort(a, b) && a.courses.numbers == b.courses.numbers &&
         std::ranges::all_of(definitionIds, [&](auto id) { return a.sb.*id == b.sb.*id; });
}

// Each item keeps its instance, term and style.
void takeDefinition(const Form& form, FormItem& item, const SBKey& from) {
  for (const auto id : definitionIds) item.sb.*id = from.*id;
  form.definitions->dropUnknownInstance(item.sb, item.sb.isStandard);
}

// When a name changes, the results in its line change with it. If no other item has the old name, all its results do.
void takeResultsAlong(FormEditor& editor, const FormItem& was) {
  const FormItem& name = editor.firstSelected();
  const auto isInLine = [&](const Rect& r) { return r.top < name.rect.bottom && name.rect.top < r.bottom; };
  const bool onlyName =
      std::ranges::none_of(editor.form().items, [&](const FormItem& i) { return isName(i) && isOfSame(i, was); });
  editor.changeOthers([&](FormItem& item) {
    if (isName(item) || !isOfSame(item, was) || !(onlyName || isInLine(item.rect))) return;
    takeDefinition(editor.form(), item, name.sb);
    item.courses.numbers = name.courses.numbers;
  });
}

bool editDefinitions(FormEditor& editor) {
  const FormItem first = editor.firstSelected();
  SBItemReference chosen = first.sb;
  if (!PickSBReference(*editor.form().definitions, chosen, SBAsk::Name)) return false;
  editor.change([&](FormItem& item) {
    if (isOfSameSort(item, first)) takeDefinition(editor.form(), item, chosen);
  });
  return true;
}

// Each item keeps its term.
bool editCourses(FormEditor& editor) {
  CourseSelection chosen = editor.firstSelected().courses;
  if (!PickCourses(chosen, GradeTerm::NotAsked, "Select A Course(s) For Multiple Items")) return false;
  editor.change([&](FormItem& item) {
    if (item.kind >= CourseName) item.courses.numbers = chosen.numbers;
  });
  return true;
}

constexpr KindActions actions[] = {
    {.kind = Benchmark, .ask = askDefinition, .asked = takeResultsAlong, .editSeveral = editDefinitions},
    {.kind = BenchmarkResult, .ask = askDefinition, .editSeveral = editDefinitions},
    {.kind = BenchmarkComment, .ask = askDefinition, .editSeveral = editDefinitions},
    {.kind = Standard, .ask = askDefinition, .asked = takeResultsAlong, .editSeveral = editDefinitions},
    {.kind = StandardResult, .ask = askDefinition, .editSeveral = editDefinitions},
    {.kind = StandardComment, .ask = askDefinition, .editSeveral = editDefinitions},
    {.kind = Attendance, .ask = askAttendance},
    {.kind = QuartersGrid, .place = PlaceAttendanceGrid<GridOf::Quarters>},
    {.kind = TrimestersGrid, .place = PlaceAttendanceGrid<GridOf::Trimesters>},
    {.kind = CourseName, .ask = askCourses, .asked = takeResultsAlong, .editSeveral = editCourses},
    {.kind = CourseGrade, .ask = askCourses, .editSeveral = editCourses},
    {.kind = CourseTeacher, .ask = askCourses, .editSeveral = editCourses},
    {.kind = CourseComment, .ask = askCourses, .editSeveral = editCourses},
};
}  // namespace

void DesignSBReportCardsCommand() {
  if (!ReadCourseDataWithoutSections()) return;
  const auto definitions = LoadSBDefinitions();
  if (!definitions || !CheckSBDefinitionsExist(*definitions)) return;
  Form form(SnBForms);
  form.definitions = &*definitions;
  DesignForms(form, actions, FormsOf::ThisBuilding);
}
