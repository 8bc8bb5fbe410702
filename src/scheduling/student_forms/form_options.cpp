#include "scheduling/student_forms/form_options.h"

#include "platform/dialogs.h"
#include "scheduling/student_report_options.h"
#include "scheduling/term_choice.h"
#include "session/preferences.h"
#include "students/windows/which_students.h"

namespace scheduling {
namespace {
constexpr TermItems termItems{.popup = 2701, .firstRadio = 2421};
constexpr ItemId termBox = 2510, firstHeight = 2411, withAddress = 2415;

std::optional<FormOptions> ask(Dialog dialog, StudentSelection students, bool offersAddress) {
  FormOptions options{.students = std::move(students), .term = TermChoice_Default()};
  WhichStudents which(UsualWhichItems, options.students);
  TermChoice_Show(termItems, options.term);
  const auto remembered = static_cast<FormSize>(Preferences.FormHeight);
  const bool isOffered = offersAddress || remembered != FormSize::LetterWithAddress;
  Radio_Check(firstHeight, static_cast<int>(isOffered ? remembered : FormSize::Letter));
  which.SelectField();
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (which.Accept(hit)) continue;
    TermChoice_Accept(termItems, hit, options.term);
    if (hit == Cancel) return {};
    if (hit == OK && CompleteStudentChoice(which, options.students)) break;
  }
  Preferences.FormHeight = Radio_Get(firstHeight, withAddress - firstHeight + 1);
  options.size = static_cast<FormSize>(Preferences.FormHeight);
  return options;
}
}  // namespace

std::optional<FormOptions> StudentSchedulesOptionsDialog(int pickedStudent) {
  const DlgScope dialog(113);
  StudentSelection students;
  if (pickedStudent) {
    students.by = PickBy::Chosen;
    students.chosen = {pickedStudent};
  }
  return ask(dialog, students, true);
}

std::optional<FormOptions> VerifyRegistrationFormsDialog() {
  const DlgScope dialog(113);
  Win_SetTitle(dialog, "Verify Registration");
  for (const ItemId item : {termBox, withAddress}) DlgItem_Hide(item);
  return ask(dialog, {}, false);
}
}  // namespace scheduling
