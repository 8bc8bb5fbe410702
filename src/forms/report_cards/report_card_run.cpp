#include "forms/report_cards/report_card_run.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "forms/card_items.h"
#include "forms/form_page.h"
#include "forms/report_cards/class_table.h"
#include "forms/report_cards/report_card_page.h"
#include "forms/storage/form_templates.h"
#include "grades/honor_roll/responsibility.h"
#include "grades/report_cards/card_messages.h"
#include "grades/report_cards/report_cards_dialog.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/private_file.h"
#include "reports/report_settings.h"
#include "reports/unreached.h"
#include "session/district_rules.h"
#include "session/student_index.h"
#include "students/records/custom_fields.h"
#include "students/student_values.h"

using namespace forms;

namespace {
bool hasKind(const Form& form, int kind) { return std::ranges::count(form.items, kind, &FormItem::kind) > 0; }
bool hasResults(const Form& form) {
  return std::ranges::any_of(form.items, [](const FormItem& i) { return IsClassResult(i) || IsClassResultComment(i); });
}

// The mean of the marks for responsibility in the courses that are graded in the period.
double DistrictStandardsGpa(const grades::ResponsibilityMarks& marks, const RunStudent& student, TermType term) {
  std::set<int> slots;
  forCountedGrades(
      *student.grades, Counting::Period, term, [&](const CountedGrade& g) { slots.insert(g.slot); }, true);
  double points = 0, count = 0;
  for (const int slot : slots)
    for (const int mark : marks.of(student.summary->StuRefNum, student.grades->slots[slot].course)) {
      points += mark;
      ++count;
    }
  return count ? points / count : 0;
}

Rect lowerHalf(const Rect& sheet) {
  const int half = std::min(static_cast<int>(5.5 * PrintJob.pixelsPerInchY), sheet.height() / 2);
  return moved(sheet, 0, half);
}

bool fitsOnHalfAPage(const Form& form) {
  const int half = std::min(11 * FormUnitsPerInch, PaperRect(form).height()) / 2;
  return std::ranges::all_of(form.items, [&](const FormItem& i) { return i.kind < 0 || i.rect.bottom <= half; });
}

struct FormChosen {
  std::optional<SettingsName> form = ReportSettings_PickFirst(SettingsKind::ReportCardForms);
  FormsOnPage onPage = FormsOnPage::One;
};

bool PrintReportCardFormsDialog(ReportCardOptions& options, FormChosen& chosen) {
  enum : ItemId { selectForm = 1065, oneUp = 2401, twoUp, formName = 2507 };
  const auto show = [&] {
    Radio_Check(oneUp, static_cast<int>(chosen.onPage));
    DlgItem_SetText(formName, chosen.form ? chosen.form->name : "");
    DlgItem_Enable(OK, chosen.form.has_value());
  };
  const auto accept = [&](ItemId hit) {
    if (hit == oneUp || hit == twoUp) chosen.onPage = static_cast<FormsOnPage>(Radio_Get(oneUp, 2));
    if (hit != selectForm) return;
    const SettingsChoice choice = ReportSettings_Dialog(SettingsKind::ReportCardForms, false);
    if (choice.what == SettingsChoice::Chosen) chosen.form = choice.chosen;
    show();
  };
  return ReportCardsDialog(options, {.form = 517, .show = show, .accept = accept});
}
}  // namespace

std::optional<ReportCardFormRun> ReportCardFormRun::load(const Form& form, ReportCardOptions options) {
  if (!ReadCardEndingDays(options.endingDays)) return {};  // what the user could not save does not count
  options.shows.classRank = hasKind(form, RankKind) || hasKind(form, RankHeadingKind);
  options.shows.honorRoll = hasKind(form, HonorRollKind);
  std::optional<CardRun> cards = CardRun::load(options, PrepareStudentRows());
  if (!cards) return {};
  ReportCardFormRun run;
  run.options_ = std::move(options);
  run.students_.students = std::move(cards->rows);
  run.cards_ = std::move(cards->cards);
  if ((hasResults(form) && !run.loadResults()) || (District_UsesResponsibilityGPA() && !run.loadStandardsGpas())) {
    WarningBox("An error occurred finding standards and benchmarks.  Unable to continue.");
    return {};
  }
  return run;
}

bool ReportCardFormRun::loadResults() {
  std::vector<std::uint32_t> students;
  for (const Card& card : cards_) students.push_back(card.student.summary->StuRefNum);
  auto definitions = LoadSBDefinitions();
  auto results = definitions ? SBResultsByStudent::load(students) : std::nullopt;
  if (!results) return false;
  definitions_ = std::move(*definitions);
  results_ = std::move(*results);
  return true;
}

// In those districts it replaces the year's average.
bool ReportCardFormRun::loadStandardsGpas() {
  const auto marks = grades::ResponsibilityMarks::load(options_.term());
  if (!marks) return false;
  for (Card& card : cards_) card.figures.year = {"Yr GPA", DistrictStandardsGpa(*marks, card.student, options_.term())};
  return true;
}

void ReportCardFormRun::draw(const Form& form, FormsOnPage onPage) const {
  int drawn = 0;
  for (const Card& card : cards_) {
    const StudentSummaryRecord& student = *card.student.summary;
    const CardValues cardValues{options_.term(), options_.endingDays, &definitions_, results_.of(student.StuRefNum),
                                &card};
    const std::vector<std::string> messages = MessagesForGrade(options_.messages, student.Grade);
    for (const ContactRecord& recipient : AddresseesOf(students_.students.contacts(), student.StuRefNum)) {
      const bool lower = drawn % static_cast<int>(onPage) == 1;
      if (drawn++ > 0 && !lower) ReportLine_Next();
      RenderReportCardForm(form, lower ? lowerHalf(PrintJob.pageRect) : PrintJob.pageRect,
                           {.run = &students_, .student = card.student, .recipient = recipient, .card = &cardValues},
                           messages);
    }
  }
}

std::vector<Addressee> ReportCardFormRun::addressees() const {
  std::vector<int> students;
  for (const Card& card : cards_) students.push_back(card.student.slot);
  return AddresseesOf(students_.students, students);
}

void ReportCardFormRun::warnOfShortTables(const Form& form) const {
  for (const Card& card : cards_)
    if (const std::string course = CourseWithoutTable(form, card); !course.empty()) {
      WarningBox("Some courses are left out, for example " + course + " of " +
                 FormatStudentName_LastFirst(*card.student.summary) +
                 ": the form has no class table with the grading periods of their term.");
      break;
    }
  const auto cut = std::ranges::find_if(cards_, [&](const Card& card) { return !HasRoomForCourses(form, card); });
  if (cut == cards_.end()) return;
  WarningBox("Not all courses fit on the form, for example those of " +
             FormatStudentName_LastFirst(*cut->student.summary) +
             ".  Make the box of its class table taller to print them all.");
}

void RunPrintReportCardForms() {
  if (!MayRead(Right::Grades)) return;
  ReportCardOptions options = ReportCardOptions::remembered();
  FormChosen chosen;
  if (!PrintReportCardFormsDialog(options, chosen)) return;
  const bool older = Dlg_Event().alt;
  options.remember();
  if (!RefreshMemoryList() || !LoadReportCardTables()) return;
  const auto customFields = CustomFieldSet::load(true);
  if (!customFields) return;
  Form form(ReportCardForms);
  form.name = chosen.form->name;
  form.customFields = &*customFields;
  const auto run = ReadTemplate(form, older) ? ReportCardFormRun::load(form, options) : std::nullopt;
  if (!run) return;
  run->warnOfShortTables(form);
  WarnOfItemsOffPaper(form);
  if (chosen.onPage == FormsOnPage::Two && !fitsOnHalfAPage(form)) {
    WarningBox("This form is taller than half a page, so each card is printed on a page of its own.");
    chosen.onPage = FormsOnPage::One;
  }
  const PrivateFiles privately(ShowsSecrets(form));
  const Printed printed =
      PrintJob_Preview([&] { run->draw(form, chosen.onPage); }, {.setup = PaperOf(form), .title = form.name});
  if (hasKind(form, form.type.mailingLabel)) PreviewUnreached(printed, form.name, run->addressees());
}
