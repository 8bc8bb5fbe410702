#include "students/windows/which_students_dialog.h"

#include "platform/dialogs.h"
#include "students/windows/which_students.h"

namespace {
constexpr int form = 327;

bool ask(std::string_view title, StudentSelection& selection) {
  const DlgScope dialog(form);
  Win_SetTitle(dialog, title);
  WhichStudents which(UsualWhichItems, selection);
  which.SelectField();
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (!which.Accept(hit) && hit == OK && which.Complete()) return true;
  }
}
}  // namespace

std::vector<int> WhichStudentsDialog(std::string_view title) {
  StudentSelection selection{.keepOrder = true};
  return ask(title, selection) ? SelectStudents(selection) : std::vector<int>();
}
