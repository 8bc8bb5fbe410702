#pragma once
// Whom a printed copy of a form is about, and what it says there.
#include <string>
#include <vector>

#include "students/student_run.h"

struct FormValues {
  const StudentRun* run;  // general data, contacts, lunch, and in Iowa enrollment
  RunStudent student;
  ContactRecord recipient{};   // the primary contact who gets this copy; number 0: none
  bool recipientOnly = false;  // nothing of the other primary contacts
};

namespace forms {
// Those whom a contact block of this type shows, in their order.
std::vector<FoundContact> ContactsShown(const FormValues&, int type);
std::string SiblingsText(const FormValues&);  // "Smith, Bob; Smith, Eve": with the same recipient, the oldest first
}  // namespace forms
