#pragma once
// Whom a printed copy of a form is about, and what it says.
#include <optional>
#include <string>
#include <vector>

#include "attendance/period_lists.h"
#include "health/health_history.h"
#include "session/school_calendar.h"
#include "students/runs/student_run.h"

struct CardValues;
struct Form;

// Everything that the copies of a form show about their students, read before the first one is drawn. What the form has
// no item for stays empty.
struct FormRun {
  static std::optional<FormRun> load(const Form&);  // for a student information form. None: the user has been told
  bool selects(const StudentSummaryRecord&) const;  // one of the criteria does

  StudentRun students;
  HealthHistory health{};
  std::vector<PeriodAttendanceCriterion> criteria{};  // of the form's period summaries
  PeriodMarks marks{};
  SchoolCalendar calendar{{}};
  int today = 1;
};

struct FormValues {
  const FormRun* run;
  RunStudent student;
  ContactRecord recipient{};         // the primary contact who gets this copy; number 0: none
  bool recipientOnly = false;        // shows nothing of other primary contacts
  const CardValues* card = nullptr;  // on both types of report cards
};

namespace forms {
// The Rows that the fields of all forms need. In Iowa, updates the enrollment dates first.
unsigned PrepareStudentRows();

// The contacts that a contact block of this type shows, in order.
std::vector<FoundContact> ContactsShown(const FormValues&, int type);
std::string SiblingsText(const FormValues&);  // "Smith, Bob; Smith, Eve": with the same recipient, highest grade first
}  // namespace forms
