#pragma once
// Window: what the small option dialogs of the schedule and course reports have in common.
#include "platform/fields.h"
#include "scheduling/schedule_rows.h"

namespace scheduling {
enum class CourseSort { Number = 1, Name };
extern CourseSort lastCourseSort;  // every course report offers the order that was chosen last
std::vector<int> coursesInOrder(CourseSort);

enum class StudentSort { Name = 1, Grade };
struct GradeRange {
  int fromGrade = 0, toGrade = LastGrade;
  bool operator==(const GradeRange&) const = default;
};
constexpr ItemId fromGradeField = 1101, toGradeField = 1102;
Field<GradeRange> fromGrade(), toGrade();

// Nobody: the user has been told.
std::vector<RunStudent> studentsOfGrades(const StudentRun&, GradeRange, StudentSort);

bool loadCoursesAndTeachers();  // and rooms; false: the user has been told

// Shows the dialog until OK or Cancel. `also` hears of every hit that the fields have accepted.
template <class Options>
bool askOptions(Dialog dialog, std::vector<Field<Options>> table, Options& options,
                const std::function<void(ItemId)>& also = {}) {
  const ItemId firstItem = table.front().item;
  const bool beginsWithText = table.front().typed;
  Fields<Options> fields(std::move(table));
  fields.Show(options);
  if (beginsWithText) DlgItem_SelectText(firstItem);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, options)) continue;
    if (hit == OK || hit == Cancel) return hit == OK;
    if (also) also(hit);
  }
}
}  // namespace scheduling
