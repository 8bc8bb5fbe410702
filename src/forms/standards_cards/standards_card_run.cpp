#include "forms/standards_cards/standards_card_run.h"

#include "forms/card_items.h"
#include "forms/form_page.h"
#include "forms/form_values.h"
#include "forms/storage/form_templates.h"
#include "grades/report_cards/card_run.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/print_stop.h"
#include "platform/progress.h"
#include "reports/report_settings.h"
#include "standards/transcripts/print_transcripts.h"

namespace {
constexpr TermType wholeYear = Term::Qtr4;  // these cards have no grading period: every term counts as ended

std::string chooseForm(Form& form) {
  const SettingsChoice choice = ReportSettings_Dialog(SettingsKind::SnBForms, false);
  if (choice.what != SettingsChoice::Chosen) return form.name;
  form.name = choice.chosen.name;
  form.orientation = form.size = 1;  // an older text has neither
  if (!ReadTemplate(form, Dlg_Event().alt)) form.name.clear();
  return form.name;
}

void drawCards(const Form& form, const SBTranscriptRun& transcripts, const FormRun& run, const EndingDayNumbers& days) {
  Progress progress("Preparing report cards...", static_cast<int>(transcripts.students.size()), true);
  bool first = true;
  for (int done = 0; const SBTranscriptRun::Student& student : transcripts.students) {
    if (!progress.Set(done++)) return PrintJob_Stop();
    const CardValues card{wholeYear, days, &transcripts.definitions, transcripts.results.of(student.stuRefNum)};
    const FormValues values{.run = &run, .student = run.students.at(student.recordNumber), .card = &card};
    for (int copy = 0; copy < student.copies; ++copy) {
      if (!std::exchange(first, false)) ReportLine_Next();
      drawForm(form, PrintJob.pageRect, [&](const FormItem& item, const Rect& outer, const Rect& text) {
        drawItem(form, item, outer, text, PrintJob.pageRect, &values);
      });
    }
  }
}

Printed previewCards(Form form, const SBTranscriptRun& transcripts) {
  EndingDayNumbers days;
  if (!forms::ReadCardEndingDays(days) || !LoadReportCardTables()) return Printed::No;
  auto students = StudentRun::load(forms::PrepareStudentRows() | Rows::Schedules | Rows::Attendance);
  if (!students) {
    WarningBox("There was a problem accessing some student data.");
    return Printed::No;
  }
  const FormRun run{std::move(*students)};
  form.definitions = &transcripts.definitions;
  forms::WarnOfMissingEndingDays(form, {wholeYear, days});
  WarnOfItemsOffPaper(form);
  return PrintJob_Preview([&] { drawCards(form, transcripts, run, days); },
                          {.setup = PaperOf(form), .textFile = true, .title = form.name});
}
}  // namespace

void PrintSBTranscriptsCommand() {
  Form form(SnBForms);
  PrintSBTranscripts({.choose = [&] { return chooseForm(form); },
                      .preview = [&](const SBTranscriptRun& run) { return previewCards(form, run); }});
}
