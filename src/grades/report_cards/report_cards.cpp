#include "grades/report_cards/report_cards.h"

#include <algorithm>

#include "grades/report_cards/card_html.h"
#include "grades/report_cards/card_page.h"
#include "grades/report_cards/card_text.h"
#include "grades/report_cards/format_options.h"
#include "grades/report_cards/report_cards_dialog.h"
#include "reports/unreached.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/student_values.h"

using namespace grades;

void RunReportCards() {
  ReportCardOptions options = ReportCardOptions::remembered();
  if (!ReadRCFormatOptions() || !ReportCardsDialog(options) || !RefreshMemoryList() || !LoadCardNames()) return;
  options.remember();
  PrintReportCards(options);
}

void PrintReportCards(const ReportCardOptions& options) {
  const std::optional<CardRun> run = CardRun::load(options);
  if (!run) return;
  const CardPaper paper = reportCardPaper();
  std::vector<FormOfStudent> forms;
  for (const Card& card : run->cards) forms.push_back({FormatStudentName_LastFirst(*card.student.summary), card.lines});
  warnOfLostCourses(paper, forms,
                    [&](int n, CardSheet& sheet) { return drawReportCard(*run, run->cards[n], {}, sheet); });

  const Printed chosen =
      PrintJob_Preview([&] { drawReportCards(*run); },
                       {.setup = paper.setup(), .textFile = true, .htmlFile = true, .title = "Report Cards"});
  if (paper.formHeight == FormHeight::WithAddress) PreviewUnreached(chosen, "Report Cards", run->addressees());
  if (chosen == Printed::TextFile) WriteReportCardRunText(*run);
  if (chosen == Printed::HtmlFile) WriteReportCardRunHtml(*run);
}

bool ExportReportCardText() {
  constexpr int semesters = 2;
  ReportCardOptions options = ReportCardOptions::remembered();
  options.markingSystem = semesters;
  options.gradingPeriod = 2;
  options.students.by = PickBy::All;
  options.shows.classRank = options.shows.honorRoll = false;
  if (!MayRead(Right::Grades) || !LoadReportCardTables() || !ReadEndingDays(options.endingDays)) return false;
  std::optional<CardRun> run = CardRun::load(options);
  if (!run) return false;
  std::ranges::sort(run->cards, {}, [](const Card& card) { return card.student.slot; });
  return WriteReportCardRunText(*run);
}
