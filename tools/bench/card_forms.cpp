// The sample's designed report card, from the form's name to a PDF.
#include <cstdlib>
#include <filesystem>

#include "bare_cards.h"
#include "bench.h"
#include "forms/report_cards/report_card_run.h"
#include "forms/storage/form_templates.h"
#include "platform/print.h"
#include "session/session.h"
#include "session/student_index.h"

namespace {
std::filesystem::path file() { return std::filesystem::temp_directory_path() / "qel-bench-card-forms.pdf"; }

Document layOutCards() {
  ReportCardOptions options;
  options.gradingPeriod = 2;
  options.students = {.by = PickBy::Chosen, .chosen = SelectStudents({.by = PickBy::All})};
  options.students.chosen.resize(std::min<std::size_t>(options.students.chosen.size(), 1000));
  Form form(ReportCardForms);
  form.name = Fmt("Report Card %d", LoggedInBuilding());
  if (!LoadReportCardTables() || !ReadTemplate(form)) std::exit(1);
  const auto run = ReportCardFormRun::load(form, options);
  if (!run) std::exit(1);
  return PrintJob_LayOut([&] { run->draw(form, FormsOnPage::One); });
}

Document laidOut;  // what the bare writer draws

void prepare() {
  if (laidOut.pages.empty()) laidOut = layOutCards();
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"forms: report cards of 1,000 students to a PDF", [] { Document_WritePdf(layOutCards(), file()); },
                   [] { bareCards(laidOut, "Liberation Sans", file()); }, prepare});
}
}  // namespace

const BenchCases announced{addCases};
