// Report cards of the first building, from the command's first read to a PDF.
#include <cstdlib>

#include "bench.h"
#include "grades/report_cards/card_page.h"
#include "platform/files.h"
#include "session/student_index.h"
#include "sql/names.h"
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

void bare() {
  for (const TableName* table :
       {&names::Students, &names::ScheduleGrades, &names::ScheduleGradesOther, &names::Contacts, &names::StuContactRef,
        &names::StuContactRefOther, &names::AttCodes, &names::AttLastLocation, &names::Courses, &names::CourseSections})
    bareLoop("SELECT * FROM " + SqlName(*table));
  bareLoop("SELECT StuRefNum,DayNumber,AttendanceValue FROM " + SqlName(names::Attendance) +
           " WHERE AttendanceValue<>0");
  QPdfWriter pdf(QString::fromStdString(file().string()));
  pdf.setResolution(600);
  QPainter painter(&pdf);
  QFont font("Liberation Sans Narrow");
  font.setPixelSize(75);
  painter.setFont(font);
  for (const Page& page : cards.pages) {
    if (&page != cards.pages.data()) pdf.newPage();
    for (const auto& item : page.items)
      if (const auto* drawn = std::get_if<DrawnText>(&item))
        painter.drawText(drawn->place.left, drawn->place.bottom, QString::fromLatin1(drawn->text.c_str()));
  }
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "report cards: 1,000 with rank and honor roll to a PDF",
                   .work = [] { Document_WritePdf(layOut(), file()); },
                   .plain = bare,
                   .before =
                       [] {
                         if (MemoryList.size() < 2) RefreshMemoryList();
                         if (cards.pages.empty()) cards = layOut();
                       }});
}
}  // namespace

const BenchCases announced{addCases};
