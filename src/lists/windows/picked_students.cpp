#include "lists/windows/picked_students.h"

#include <algorithm>

#include "platform/dialogs.h"
#include "platform/text.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/student_picker.h"

namespace {
std::string nameAndGrade(const int& recordNumber) {
  if (!MemList_IsValidIndex(recordNumber)) return "";  // deleted in the meantime
  const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(recordNumber)];
  return FormatStudentName_LastFirstM(student) + " " + GradeLevelText(student);
}
}  // namespace

PickedStudents::PickedStudents(const PickedItems& items, std::vector<int>& recordNumbers)
    : items_(items),
      recordNumbers_(recordNumbers),
      students_(StudentPicker_FillAllGrades(items.students, items.find, {.doubleClick = items.add})),
      picked_(items.picked, {{.text = nameAndGrade}}, {.doubleClick = items.remove}) {
  for (const ItemId item : {items.find, items.students}) Dlg_MapKey(Key::Return, items.add, item);
  Dlg_MapKey(Key::Delete, items.remove, items.picked);
  List_SetNone(picked_, "Find a student, and press Add.");
  List_SelectRow(students_, 0);
  show(-1);
}

void PickedStudents::Accept(ItemId hit) {
  if (hit == items_.students) {
    isTyped_ = isTyped_ && Dlg_Event().byKey;
    DlgItem_SetTextNoFocus(items_.find, "");
  }
  const bool found = StudentPicker_TypeAhead(students_, items_.find, hit);
  DlgItem_Enable(items_.add, StudentPicker_Selected(students_));
  if (found && hit == items_.find) isTyped_ = !Str_Trim(DlgItem_GetText(items_.find)).empty();
  if (found) return;
  if (hit == items_.add || (hit == OK && isTyped_)) add();
  if (hit == items_.remove) remove();
  DlgItem_Enable(items_.remove, picked_.Selected());
}

void PickedStudents::add() {
  isTyped_ = false;
  const int student = StudentPicker_Selected(students_);
  if (student) DlgItem_SetTextNoFocus(items_.find, "");
  if (!student || std::ranges::count(recordNumbers_, student)) return;
  recordNumbers_.push_back(student);
  show(static_cast<int>(recordNumbers_.size()) - 1);
}

void PickedStudents::remove() {
  const int row = List_FirstSelected(picked_);
  if (row < 0) return;
  isTyped_ = isTyped_ && *picked_.Selected() != StudentPicker_Selected(students_);
  recordNumbers_.erase(recordNumbers_.begin() + row);
  show(std::min(row, static_cast<int>(recordNumbers_.size()) - 1));
}

void PickedStudents::show(int selectedRow) {
  picked_.Show(recordNumbers_);
  List_SelectRow(picked_, selectedRow);
  DlgItem_Enable(items_.remove, picked_.Selected());
}
