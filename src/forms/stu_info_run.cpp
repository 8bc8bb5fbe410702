#include "forms/stu_info_run.h"

#include <algorithm>
#include <set>

#include "forms/form_templates.h"
#include "forms/kind_rules.h"
#include "forms/stu_info_page.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/print.h"
#include "reports/report_settings.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/custom_fields.h"
#include "students/enrollment_history.h"
#include "students/which_students.h"

namespace {
enum : ItemId { byContact = 1001, oneForm, recipientOnly, selectForm = 1063, printBlank = 1064, formName = 2506 };
constexpr WhichItems which{.kinds = 2401,
                           .from = 1101,
                           .to = 1102,
                           .pickUp = 1103,
                           .find = 1104,
                           .students = 2601,
                           .chosen = 2602,
                           .add = 1061,
                           .remove = 1062};

PageSetup paperOf(const Form& form) {
  return {.height = form.size == 2 ? 14. : 11., .landscape = form.orientation == 2};
}

// Kindergarten has groups: "KA" begins before "KG". "0" is the first of them as From and the last one as To.
int gradeLevelOf(std::string text, bool from) {
  text = Str_UpperCopy(Str_TrimTrailing(text));
  if (text == "0") return from ? 0 : 6;
  const auto level = std::ranges::find(GradeLevels, text, &GradeLevel::text);
  return level == GradeLevels.end() ? Num_FromText(text) + 6 : static_cast<int>(level - GradeLevels.begin());
}

class PrintDialog {
 public:
  PrintDialog(Form& form, StudentSelection& selection)
      : form_(form), selection_(selection), students_(which, selection) {
    DlgItem_SetText(formName, "");
    Win_Show(dialog_);
  }

  bool run() {
    for (;;) {
      DlgItem_Enable(OK, !form_.untitled);
      DlgItem_Enable(printBlank, !form_.untitled);
      const ItemId hit = Dlg_Modal();
      if (hit == Cancel) return false;
      if (students_.Accept(hit)) continue;
      if (hit == selectForm) chooseForm();
      if (hit == printBlank)
        PrintJob_Preview([&] { drawStudentForm(form_, nullptr); }, {.setup = paperOf(form_), .title = form_.name});
      if (hit == OK && students_.Complete()) return accept();
    }
  }
  CopyRules rules;
  int lowest = 0, highest = 0;  // grade levels

 private:
  bool accept() {
    rules = {DlgItem_GetCheck(byContact), DlgItem_GetCheck(oneForm), DlgItem_GetCheck(recipientOnly)};
    lowest = gradeLevelOf(DlgItem_GetText(which.from), true);
    highest = gradeLevelOf(DlgItem_GetText(which.to), false);
    if (lowest > highest) std::swap(lowest, highest);
    return true;
  }

  void chooseForm() {
    const SettingsChoice choice = ReportSettings_Dialog(SettingsKind::StuInfoForms, false, true);
    if (choice.what == SettingsChoice::None) WarningBox("No student information forms have been designed yet.");
    if (choice.what != SettingsChoice::Chosen) return;
    const bool older = Dlg_Event().alt;
    form_.items.clear();
    form_.name = choice.chosen.name;
    form_.untitled = !ReadTemplate(form_, older);
    DlgItem_SetText(formName, form_.untitled ? "" : form_.name);
  }

  DlgScope dialog_{393};
  Form& form_;
  StudentSelection& selection_;
  WhichStudents students_;
};

void print(const Form& form, const std::vector<FormValues>& copies) {
  const auto page = [&] {
    for (std::size_t n = 0; n < copies.size(); ++n) {
      if (n > 0) ReportLine_Next();
      drawStudentForm(form, &copies[n]);
    }
  };
  PrintJob_Preview(page, {.setup = paperOf(form), .title = form.name});
}
}  // namespace

std::vector<FormValues> FormCopies(const StudentRun& run, const std::vector<int>& students, const CopyRules& rules) {
  std::vector<FormValues> copies;
  std::set<std::uint32_t> served;
  for (const int slot : students) {
    const RunStudent student = run.at(slot);
    std::vector<ContactRecord> recipients;
    for (FoundContact& c : contactsOf(run.contacts(), student.s->StuRefNum, {.type = 1, .filter = 2}))
      recipients.push_back(std::move(c.contact));
    if (recipients.empty()) recipients.emplace_back();
    for (const ContactRecord& recipient : recipients)
      if (served.insert(recipient.FamRefNum).second || !rules.oneForm)
        copies.push_back({&run, student, recipient, rules.recipientOnly});
  }
  if (rules.byContact)
    std::ranges::stable_sort(copies, {}, [](const FormValues& copy) {
      return std::pair(Str_UpperCopy(copy.recipient.LastName), Str_UpperCopy(copy.recipient.FirstName));
    });
  return copies;
}

void PrintStudentInfoForms() {
  const auto customFields = CustomFieldSet::load(true);
  if (!customFields || !LoadAllTeachersAndRooms()) return;
  Form form(StuInfoForms);
  form.customFields = &*customFields;
  StudentSelection selection{.keepOrder = true};
  std::vector<int> students;
  CopyRules rules;
  {
    PrintDialog dialog(form, selection);
    if (!dialog.run()) return;
    rules = dialog.rules;
    students = SelectStudents(selection);
    if (selection.by == PickBy::Grade)
      std::erase_if(students, [&](int slot) {
        const int level = GradeLevelIndex(MemoryList[static_cast<std::size_t>(slot)]);
        return level < dialog.lowest || level > dialog.highest;
      });
  }
  if (students.empty()) return;
  if (forms::inIowa()) UpdateEnrollmentHistoryEntryDates(true, LockedStudents::Building, LoggedInBuilding());
  unsigned rows = Rows::General | Rows::Contacts | Rows::Lunch;
  if (forms::inIowa()) rows |= Rows::Enrollment;
  if (const auto run = StudentRun::load(rows)) print(form, FormCopies(*run, students, rules));
}
