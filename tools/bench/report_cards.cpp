// Report cards of the first building, from the command's first read to a PDF.
#include <cstdlib>

#include "bare_cards.h"
#include "bench.h"
#include "grades/report_cards/card_page.h"
#include "platform/files.h"
#include "session/student_index.h"
#include "user.h"

namespace {
constexpr std::size_t cardCount = 1000;

fs::path file() { return fs::temp_directory_path() / "qel-bench-cards.pdf"; }

Document layOut() {
  const BenchUser clerk([] {});
  ReportCardOptions options;
  options.markingSystem = 2;
  options.students.by = PickBy::All;
  options.shows.classRank = options.shows.honorRoll = true;
  if (!LoadReportCardTables() || !ReadEndingDays(options.endingDays)) std::exit(1);
  options.students.chosen = SelectStudents(options.students);
  options.students.chosen.resize(std::min(options.students.chosen.size(), cardCount));
  options.students.by = PickBy::Chosen;
  const std::optional<CardRun> run = CardRun::load(options);
  if (!run) std::exit(1);
  return PrintJob_LayOut([&] { grades::drawReportCards(*run); }, grades::reportCardPaper().setup());
}

Document cards;  // whose texts the bare painter draws

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "report cards: 1,000 with rank and honor roll to a PDF",
                   .work = [] { Document_WritePdf(layOut(), file()); },
                   .plain = [] { bareCards(cards, "Liberation Sans Narrow", file()); },
                   .before =
                       [] {
                         if (cards.pages.empty()) cards = layOut();
                       }});
}
}  // namespace

const BenchCases announced{addCases};
