#include "students/windows/which_addressees.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/course_table.h"
#include "session/login.h"
#include "session/rights.h"
#include "session/session.h"

namespace {
constexpr WhichItems whichItems{.kinds = 2401,
                                .from = 1101,
                                .to = 1102,
                                .pickUp = 1103,
                                .find = 1106,
                                .students = 2601,
                                .chosen = 2602,
                                .add = 1061,
                                .remove = 1062};
constexpr ItemId byCourseItem = whichItems.kinds + static_cast<int>(PickBy::All) - 1, courseItem = 1105,
                 courseNameItem = 2502;
}  // namespace

unsigned AddresseeSelection::rows() const {
  return Rows::Contacts | (students.by == PickBy::All ? Rows::Schedules : 0u);
}

std::vector<int> AddresseeSelection::select(const StudentRun& run, std::string_view none) const {
  StudentSelection wanted = students;
  if (wanted.by != PickBy::All) return SelectStudents(wanted, none);

  std::vector<std::uint32_t> takers;
  for (const RunStudent& student : run.students(Who::All))
    if (std::ranges::count(student.grades->slots, course, &ScheduleSlot::course))
      takers.push_back(student.summary->StuRefNum);
  std::ranges::sort(takers);
  wanted.pickUp = 0;
  wanted.only = [&](const StudentSummaryRecord& student) {
    return std::ranges::binary_search(takers, student.StuRefNum);
  };
  return SelectStudents(wanted, none);
}

WhichAddressees::WhichAddressees(AddresseeSelection& selection)
    : which_(whichItems, selection.students), selection_(selection) {
  DlgItem_Enable(byCourseItem, MayRead(Right::Schedules) && Login_IsOneSchool());
  show();
  which_.SelectField();
}

void WhichAddressees::Accept(ItemId hit) {
  which_.Accept(hit);
  if (hit == courseItem && Dlg_Event().what == DlgEvent::Changed) takeCourse();
  show();
  if (hit == byCourseItem) DlgItem_SelectText(courseItem);
}

bool WhichAddressees::Complete() {
  if (!byCourse() || selection_.course) return which_.Complete();
  const std::string typed = DlgItem_GetText(courseItem);
  DlgItem_Refuse(courseItem, typed.empty() ? "Enter the number of a course." : "No course has this number.");
  return false;
}

void WhichAddressees::takeCourse() {
  const std::string typed = Str_Trim(DlgItem_GetText(courseItem));
  const int course = Str_IsDigits(typed) ? Num_FromText(typed) : 0;
  selection_.course = IsCourseNumber(course) ? course : 0;
}

void WhichAddressees::show() {
  DlgItem_SetTextNoFocus(courseNameItem, selection_.course
                                             ? allCourses[static_cast<std::size_t>(selection_.course)].CourseName.str()
                                             : "");
  for (const ItemId item : {courseItem, courseNameItem}) DlgItem_Show(item, byCourse());
}
