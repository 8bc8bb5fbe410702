#pragma once
// Window: one printed schedule: the student and a contact in four lines, then classes and study halls.
#include "scheduling/student_forms/form_sheets.h"
#include "session/terms.h"

namespace scheduling {
struct ScheduleForm {
  TermType term;
  bool withPhoto = false;
  bool withAddress = false;  // where the window of an envelope shows it
};
void drawScheduleForm(const ScheduleForm&, const FormStudent&, const ContactRecord&, FormPlace);
}  // namespace scheduling
