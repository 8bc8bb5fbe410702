#pragma once
// Window: which students get a schedule or a registration form, and on what paper.
#include "scheduling/student_forms/form_sheets.h"
#include "session/terms.h"
#include "students/runs/student_selection.h"

namespace scheduling {
struct FormOptions {
  StudentSelection students = {};
  TermChoice term = {};  // of schedules
  FormSize size = FormSize::Short;
};

// Both begin with the form height that was used last, and remember the one that is chosen. None: canceled.
std::optional<FormOptions> StudentSchedulesOptionsDialog(int pickedStudent);  // a record number; 0: nobody
std::optional<FormOptions> VerifyRegistrationFormsDialog();
}  // namespace scheduling
