#include "forms/standards_cards/course_fields.h"

#include <algorithm>

#include "forms/card_items.h"
#include "forms/form_values.h"
#include "grades/comments/teacher_comments.h"
#include "grades/vocabulary/grade_columns.h"
#include "grades/vocabulary/grade_values.h"
#include "session/course_table.h"

namespace forms {
namespace {
bool isListed(const FormItem& item, const ScheduleSlot& slot) {
  return std::ranges::count(item.courses.numbers, slot.course) > 0;
}

bool isReported(const FormItem& item, const ScheduleSlot& slot) {
  return isListed(item, slot) && allCourses[slot.course].IsReportCard && IsSectionActive(slot.course, slot.section);
}

// The last text that is not empty, from the sections that are graded for the item's term.
std::string lastOfTerm(const FormValues& v, const FormItem& item, std::string (*textOf)(const GradeSet&, GradeColumn)) {
  const TermType term = TermTypeOfShortName(item.courses.term);
  std::string last;
  for (const ScheduleSlot& slot : v.student.grades->slots) {
    if (!isReported(item, slot)) continue;
    const auto columns =
        GradeColumnsForTermType(GetSectionTermCode(slot.course, slot.section), allCourses[slot.course]);
    const auto found = std::ranges::find(columns, term, &HeadedColumn::heading);
    if (found == columns.end()) continue;
    if (std::string text = textOf(slot.first, found->column); !text.empty()) last = std::move(text);
  }
  return last;
}
}  // namespace

std::string CourseField_Name(const FormValues& v, const FormItem& item) {
  int course = item.courses.numbers.size() == 1 ? item.courses.numbers.front() : 0;
  for (const ScheduleSlot& slot : v.student.grades->slots)
    if (isListed(item, slot)) course = slot.course;
  return course ? allCourses[course].CourseName.str() : "";
}

std::string CourseField_Teacher(const FormValues& v, const FormItem& item) {
  for (const ScheduleSlot& slot : v.student.grades->slots)
    if (isReported(item, slot))
      if (std::string name = Str_Trim(GetSectionTeacherName(slot.course, slot.section)); !name.empty()) return name;
  return "";
}

std::string CourseField_Grade(const FormValues& v, const FormItem& item) {
  return lastOfTerm(v, item, [](const GradeSet& grades, GradeColumn column) {
    const int grade = gradeIn(grades, column);
    return grade ? GradeValueOf(grade).Name.str() : "";
  });
}

std::string CourseField_Comment(const FormValues& v, const FormItem& item) {
  return lastOfTerm(
      v, item, [](const GradeSet& grades, GradeColumn) { return TeacherCommentText(grades.comment[TermComment]); });
}

}  // namespace forms
