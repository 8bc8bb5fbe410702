#include "forms/student_info/stu_info_run.h"

#include <algorithm>

#include "forms/form_page.h"
#include "forms/storage/form_templates.h"
#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/stu_info_page.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/print.h"
#include "platform/private_file.h"
#include "reports/report_settings.h"
#include "reports/unreached.h"
#include "session/rights.h"
#include "students/records/custom_fields.h"
#include "students/runs/mailing.h"
#include "students/student_values.h"
#include "students/windows/which_students.h"

namespace {
enum : ItemId { byContact = 1001, oneForm, recipientOnly, selectForm = 1063, printBlank = 1064, formName = 2506 };

Printed preview(const Form& form, const std::function<void()>& page) {
  WarnOfItemsOffPaper(form);
  const PrivateFiles privately(ShowsSecrets(form));
  return PrintJob_Preview(page, {.setup = PaperOf(form), .title = form.name});
}

bool namesContacts(const Form& form) {
  return std::ranges::any_of(form.items, [&](const FormItem& item) {
    return item.kind == form.type.mailingLabel || item.kind == form.type.group;
  });
}

void warnOfShortBlocks(const Form& form, const std::vector<FormValues>& copies) {
  const auto cut =
      std::ranges::find_if(copies, [&](const FormValues& copy) { return !HasRoomForContacts(form, copy); });
  if (cut == copies.end()) return;
  WarningBox("Not all contacts fit on the form, for example those of " +
             FormatStudentName_LastFirst(*cut->student.summary) +
             ".  Make the box of its contact block taller to print them all.");
}

class PrintDialog {
 public:
  PrintDialog(std::optional<Form>& form, const CustomFieldSet& customFields, StudentSelection& selection)
      : form_(form), customFields_(customFields), selection_(selection), students_(UsualWhichItems, selection) {
    showForm();
    DlgItem_SelectText(selectForm);
    Win_Show(dialog_);
  }

  std::optional<CopyRules> ask() {
    for (;;) {
      const ItemId hit = Dlg_Modal();
      if (hit == Cancel) return {};
      if (students_.Accept(hit)) continue;
      if (hit == selectForm) {
        chooseForm();
        showForm();
        if (form_) DlgItem_SelectText(nextField());  // so that Return does not ask for a form again
      }
      if (hit == printBlank) preview(*form_, [&] { drawStudentForm(*form_, nullptr); });
      if (hit == OK && students_.Complete())
        return CopyRules{DlgItem_GetCheck(byContact), DlgItem_GetCheck(oneForm), DlgItem_GetCheck(recipientOnly)};
    }
  }

 private:
  void chooseForm() {
    const SettingsChoice choice = ReportSettings_Dialog(SettingsKind::StuInfoForms, false, true);
    if (choice.what != SettingsChoice::Chosen) return;
    form_.reset();
    form_.emplace(StuInfoForms);
    form_->customFields = &customFields_;
    form_->name = choice.chosen.name;
    if (!ReadTemplate(*form_, Dlg_Event().alt)) return form_.reset();
    const auto chooses = [](const auto& part) { return forms::IsPeriodSummary(part.second); };
    if (std::ranges::any_of(form_->unseen.parts, chooses)) form_.reset();  // the user has been told when it was read
  }

  ItemId nextField() const {
    if (selection_.by == PickBy::All) return OK;
    return selection_.by == PickBy::Chosen ? UsualWhichItems.find : UsualWhichItems.from;
  }

  // A form that counts absences or tardies chooses its students itself: "Custom".
  void showForm() {
    const bool custom = form_ && std::ranges::any_of(form_->items, forms::IsPeriodSummary);
    if (custom != (selection_.by == PickBy::All)) students_.Choose(custom ? PickBy::All : PickBy::Number);
    for (int by = 1; by <= static_cast<int>(PickBy::All); ++by)
      DlgItem_Enable(UsualWhichItems.kinds + by - 1,
                     custom == (by == static_cast<int>(PickBy::All)) && MayPickBy(static_cast<PickBy>(by)));
    DlgItem_Enable(UsualWhichItems.students, !custom);
    DlgItem_SetText(formName, form_ ? form_->name : "");
    DlgItem_Enable(OK, form_.has_value());
    DlgItem_Enable(printBlank, form_.has_value());
  }

  DlgScope dialog_{393};
  std::optional<Form>& form_;
  const CustomFieldSet& customFields_;
  StudentSelection& selection_;
  WhichStudents students_;
};
}  // namespace

std::vector<FormValues> FormCopies(const FormRun& run, const std::vector<int>& students, const CopyRules& rules) {
  std::vector<FormValues> copies;
  for (const Addressee& to : AddresseesOf(run.students, students, rules.oneForm ? Siblings::Together : Siblings::Each))
    copies.push_back({&run, run.students.at(to.slot), to.contact, rules.recipientOnly});
  if (rules.byContact)
    std::ranges::stable_sort(copies, {}, [](const FormValues& copy) {
      return std::pair(Str_UpperCopy(copy.recipient.LastName), Str_UpperCopy(copy.recipient.FirstName));
    });
  return copies;
}

void drawFormCopies(const Form& form, const std::vector<FormValues>& copies) {
  for (std::size_t n = 0; n < copies.size(); ++n) {
    if (n > 0) ReportLine_Next();
    drawStudentForm(form, &copies[n]);
  }
}

void PrintStudentInfoForms() {
  if (!MayRead(Right::StudentGeneralData))
    return WarningBox("You do not have access to Student General Data.  See FILE->WHO AM I for more information.");
  const auto customFields = CustomFieldSet::load(true);
  if (!customFields) return;
  std::optional<Form> form;
  StudentSelection selection{.levels = true, .keepOrder = true};
  const auto rules = PrintDialog(form, *customFields, selection).ask();
  const auto run = rules ? FormRun::load(*form) : std::nullopt;
  if (!run) return;
  if (selection.by == PickBy::All) selection.only = [&](const StudentSummaryRecord& s) { return run->selects(s); };
  const auto copies = FormCopies(*run, SelectStudents(selection), *rules);
  if (copies.empty()) return;
  warnOfShortBlocks(*form, copies);
  const Printed printed = preview(*form, [&] { drawFormCopies(*form, copies); });
  if (!namesContacts(*form)) return;
  std::vector<Addressee> addressees;
  for (const FormValues& copy : copies) addressees.push_back({copy.student.summary, copy.recipient});
  PreviewUnreached(printed, form->name, addressees);
}
