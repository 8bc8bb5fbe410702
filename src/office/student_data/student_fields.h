#pragma once
// Window: what stands where in Edit Student Data: one row for each item, which says what it shows, what it accepts, and
// where that is known. A state's own fields exist in that state alone.
#include <vector>

#include "office/student_data/edited_student.h"
#include "platform/fields.h"

struct FieldSwitches {  // of the window
  bool changesRefNumber = false;
  std::uint32_t storedRefNumber = 0;
};
// Before the window is shown: items that the open state has no use for are hidden, and leave no room.
std::vector<Field<StudentRecords>> StudentFields(const FieldSwitches&);

// After each change: texts that follow from fields, and fields that others make grey.
void ShowStudentTexts(const StudentRecords&);
// At each key in a language's code: its name, which can't wait until the field is left.
void ShowTypedLanguage(ItemId typedIn, StudentSummaryRecord);
// Whoever ticks a box types its date next. 0: nothing of the kind has happened.
ItemId DateToType(ItemId hit, const StudentRecords& before, const StudentRecords& now);
