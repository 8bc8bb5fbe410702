#include "scheduling/course_data/course_dialogs.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/draw.h"
#include "platform/lists.h"
#include "scheduling/grading_schemes.h"
#include "scheduling/schedule_slots.h"

namespace {
constexpr int termSchemeForm = 201, yearSchemeForm = 202, descriptionForm = 577;
constexpr ItemId examRequired = 1001, schemeList = 2601;
constexpr ItemId numberItem = 2502, nameItem = 2504, description = 2701;

// Row 0 stands for no scheme.
NewCoursesStruct withSchemeOfRow(NewCoursesStruct course, int row) {
  SetGradingScheme(course, RequiredGradesPatterns(course)[row - 1]);
  course.IsTermExam = DlgItem_GetCheck(examRequired);
  return course;
}

void drawScheme(const NewCoursesStruct& course, int row) {
  static constexpr const char* labels[] = {"Hex", "Qtr", "Tri", "Sem", "Year", "Exam"};  // by kind
  constexpr int inset = 4, top = 2;
  if (row == 0) return Text_Draw(inset, top, "Not set");
  const int columnWidth = Text_PixelWidth("Exam  ");
  for (const RequiredGrade& grade : RequiredGrades(withSchemeOfRow(course, row))) {
    Text_SetFace(grade.carriesCredit || grade.kind == RequiredGrade::Exam ? Bold : Plain);
    Text_Draw(inset + grade.column * columnWidth, top, labels[grade.kind]);
  }
}
}  // namespace

bool GradingSchemeDialog(NewCoursesStruct& course) {
  const DlgScope dialog(IsYearLongCourse(course) ? yearSchemeForm : termSchemeForm);
  CellList list(schemeList, [&](const CellDraw& cell) { drawScheme(course, cell.cell.row); });
  List_AddRows(list, static_cast<int>(RequiredGradesPatterns(course).size()) + 1);
  DlgItem_SetCheck(examRequired, course.IsTermExam);
  int row = GradingSchemeOf(course) + 1;
  List_SelectRow(list, row);
  DlgItem_SelectText(schemeList);
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != Cancel;) {
    const int chosen = List_FirstSelected(list);
    if (chosen > 0) row = chosen;
    if (hit == OK && row > 0) {
      course = withSchemeOfRow(course, row);
      return true;
    }
    if (hit == OK || (hit == schemeList && chosen == 0)) WarningBox("A valid grading scheme must be selected.");
    List_SelectRow(list, row);
    DlgItem_Redraw(schemeList);
  }
  return false;
}

// Its lines are stored with carriage returns between them, and an empty text as one blank.
bool EditCourseDescriptionDialog(int number, NewCoursesStruct& course) {
  const DlgScope dialog(descriptionForm);
  DlgItem_SetText(numberItem, std::to_string(number));
  DlgItem_SetText(nameItem, course.StoredName);
  std::string text = course.CourseComment == " " ? "" : course.CourseComment.str();
  std::ranges::replace(text, '\r', '\n');
  DlgItem_SetText(description, text);
  DlgItem_LimitText(description, decltype(course.CourseComment)::Max);
  DlgItem_SelectText(description, static_cast<int>(text.size()));
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != OK;)
    if (hit == Cancel) return false;
  text = DlgItem_GetText(description);
  std::erase(text, '\r');
  std::ranges::replace(text, '\n', '\r');
  course.CourseComment = text.empty() ? " " : text;
  return true;
}
