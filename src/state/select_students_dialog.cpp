#include "state/select_students_dialog.h"

#include "platform/dialogs.h"
#include "students/windows/which_students.h"

bool SelectStudentsDialog(StudentSelection& selection) {
  const DlgScope dialog(557);
  selection.by = PickBy::All;
  selection.chosen.clear();
  selection.keepOrder = true;
  WhichItems items = UsualWhichItems;
  items.pickUp = 0;
  WhichStudents which(items, selection);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (which.Accept(hit)) continue;
    if (hit == Cancel) return false;
    if (hit == OK && which.Complete()) return true;
  }
}
