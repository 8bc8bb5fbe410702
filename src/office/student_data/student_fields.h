#pragma once
// Window: the fields of Edit Student Data. Each item has one row, which says what it shows, what it accepts, and in
// which states it exists.
#include <vector>

#include "office/student_data/edited_student.h"
#include "platform/fields.h"

struct FieldSwitches {  // of the window
  bool changesRefNumber = false;
  std::uint32_t storedRefNumber = 0;
};
// Call before the window is shown. Hides items that the open state does not use, and closes the gaps.
std::vector<Field<StudentRecords>> StudentFields(const FieldSwitches&);

// Call after each change. Shows texts that follow from fields, and grays out unused fields.
void ShowStudentTexts(const StudentRecords&);
// Call at each keystroke in a language's code. Shows its name without waiting for the end.
void ShowTypedLanguage(ItemId typedIn, StudentSummaryRecord);
// The date to type next, after its box was ticked. 0: no such box was ticked.
ItemId DateToType(ItemId hit, const StudentRecords& before, const StudentRecords& now);
