#include "forms/standards_cards/standards_card_designer.h"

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

// Each item keeps its instance, term and style.
bool editBenchmarks(FormEditor& editor) {
  SBItemReference chosen = editor.firstSelected().sb;
  if (!PickSBReference(*editor.form().definitions, chosen, SBAsk::Name)) return false;
  editor.change([&](FormItem& item) {
    if (item.kind < Benchmark || item.kind > BenchmarkComment) return;
    for (const auto id : {&SBKey::area, &SBKey::standard, &SBKey::group, &SBKey::benchmark}) item.sb.*id = chosen.*id;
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
    {.kind = Benchmark, .ask = askDefinition, .editSeveral = editBenchmarks},
    {.kind = BenchmarkResult, .ask = askDefinition, .editSeveral = editBenchmarks},
    {.kind = BenchmarkComment, .ask = askDefinition, .editSeveral = editBenchmarks},
    {.kind = Standard, .ask = askDefinition},
    {.kind = StandardResult, .ask = askDefinition},
    {.kind = StandardComment, .ask = askDefinition},
    {.kind = Attendance, .ask = askAttendance},
    {.kind = QuartersGrid, .place = PlaceAttendanceGrid<GridOf::Quarters>},
    {.kind = TrimestersGrid, .place = PlaceAttendanceGrid<GridOf::Trimesters>},
    {.kind = CourseName, .ask = askCourses, .editSeveral = editCourses},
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
