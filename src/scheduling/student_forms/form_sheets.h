#pragma once
// Window: forms that go home with a student, one for each primary contact, and their layout on the paper.
#include <functional>
#include <optional>
#include <span>

#include "platform/print.h"
#include "students/records/contacts.h"
#include "students/runs/student_run.h"

namespace scheduling {
// The first five are in the order of the choice "Form Height".
enum class FormSize { Short = 1, Half, Letter, TwoUp, LetterWithAddress, FileCard, ReferenceCard };

struct FormStudent {
  StudentSummaryRecord summary;
  StuSchedGradesRec schedule;
  std::string email;
  std::vector<ContactRecord> contacts;  // the primary ones that get mail; if none do, an empty one
};
// None: the user has been told.
std::optional<std::vector<FormStudent>> loadFormStudents(std::span<const int> recordNumbers);

struct FormPlace {
  int left, bottom;  // PrintJob.lineY is at its top
};
using DrawForm = std::function<void(const FormStudent&, const ContactRecord&, FormPlace)>;
Printed previewForms(std::string_view title, FormSize, const std::vector<FormStudent>&, const DrawForm&);

int inches(double);            // to pixels on the page
std::string shortDateToday();  // "Dec 26, 2017"

// Empty where there is none.
std::string lockerItem(const StudentSummaryRecord&), combinationItem(const StudentSummaryRecord&);
std::string homePhoneItem(const ContactRecord&);
}  // namespace scheduling
