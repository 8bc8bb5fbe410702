#pragma once
// Whom a printed copy of a form is about, and what it says there.
#include <optional>
#include <string>
#include <vector>

#include "attendance/period_lists.h"
#include "health/health_history.h"
#include "session/school_calendar.h"
#include "students/runs/student_run.h"

struct CardValues;
struct Form;

// All that the copies of a form show of their students, read before the first one is drawn. What the form has no item
// for stays empty.
struct FormRun {
  static std::optional<FormRun> load(const Form&);  // of a student information form. None: the user has been told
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
  bool recipientOnly = false;        // nothing of the other primary contacts
  const CardValues* card = nullptr;  // on report cards of both sorts
};

namespace forms {
// The Rows that the fields of all sorts of forms need. In Iowa the dates of enrollment are brought up to date first.
unsigned PrepareStudentRows();

// Those whom a contact block of this type shows, in their order.
std::vector<FoundContact> ContactsShown(const FormValues&, int type);
std::string SiblingsText(const FormValues&);  // "Smith, Bob; Smith, Eve": with the same recipient, the oldest first
}  // namespace forms
