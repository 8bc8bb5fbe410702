#include "students/windows/student_frame.h"

#include "platform/alerts.h"
#include "session/preferences.h"
#include "session/read_only.h"
#include "students/student_values.h"

StudentFrame::StudentFrame(Form form)
    : dialog_(form.id),
      form_(form),
      students_({.leave = [this] { return leave(); },
                 .preview =
                     [this](int recordNumber) {
                       showHead(MemoryList[recordNumber]);
                       if (form_.readOnly) ReadOnly_Show(form_.readOnly, "");  // it was about the previous student
                     },
                 .show = [this](int) { return showAgain() == Then::Stay; }},
                form.grades, form.gradeMenu, find, form.bar) {}

const StudentSummaryRecord& StudentFrame::student() const { return MemoryList[recordNumber()]; }

void StudentFrame::showHead(const StudentSummaryRecord& student) {
  constexpr ItemId name = 2501, grade = 2502, birth = 2503, number = 2504;
  DlgItem_SetTextNoFocus(name, FormatStudentName_LastFirstM(student));
  DlgItem_SetTextNoFocus(grade, GradeCodeText(student.Grade));
  DlgItem_SetTextNoFocus(birth, BirthDateAndAgeText(student));
  DlgItem_SetTextNoFocus(number, std::to_string(student.StudentID));
}

Then StudentFrame::showAgain() {
  showHead(student());
  if (!show()) return Then::Close;
  showMore();  // may take away the field where the user was
  return Then::Stay;
}

bool StudentFrame::leave() {
  if (!accept(0)) return false;
  const std::string name = FormatStudentName_LastFirst(student());
  return AskSaveChanges(changed(), [this] { return save(); }, {.whose = name}) != Leaving::Stay;
}

Then StudentFrame::deal(ItemId hit) {
  if (!accept(hit)) return Then::Stay;
  if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing)
    return did == Navigator::Close ? Then::Close : Then::Stay;
  if (hit == form_.done) return leave() ? Then::Close : Then::Stay;
  if (hit != form_.save) return handle(hit);
  if (changed() && !save()) return Then::Stay;
  DlgItem_SelectText(find);  // first, as a grid that is shown begins where the cursor is
  return showAgain();
}

void StudentFrame::run() {
  if (!students_.Start()) return;
  if (form_.sizeSlot >= 0) Win_RememberSize(dialog_, Preferences.WindowGrowth[form_.sizeSlot]);
  Win_Show(dialog_);
  DlgItem_SelectText(find);
  do {
    if (form_.save) DlgItem_Enable(form_.save, changed());
    showMore();
  } while (deal(Dlg_Modal()) == Then::Stay);
}
