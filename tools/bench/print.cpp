#include <QPainter>
#include <QPdfWriter>
#include <QPicture>
#include <filesystem>

#include "bench.h"
#include "platform/print.h"
#include "platform/text.h"

namespace {
constexpr int pages = 1000, rows = 50;

// One of the 200 texts of a page: a name, a number, a class and a mark.
std::string cell(int student, int column) {
  switch (column) {
    case 0: return Fmt("Anderson, Christopher %d", student);
    case 1: return Fmt("%09d", student * 17);
    case 2: return "Introduction to Algebra";
    default: return Fmt("%d.5", student % 100);
  }
}

void report() {
  for (int page = 0; page < pages; ++page) {
    if (page) ReportLine_Next();
    for (int row = 0; row < rows; ++row, PrintJob.lineY += PrintJob.lineHeight)
      for (int column = 0; column < 4; ++column)
        ReportText_At(PrintJob.textLeft + column * 1200, Align::Left, cell(page * rows + row, column));
  }
}

// The same texts at the same places.
void draw(QPainter& g, int page) {
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < 4; ++column)
      g.drawText(200 + column * 1200, 300 + row * 87, QString::fromStdString(cell(page * rows + row, column)));
}

QFont font() {
  QFont made("Liberation Sans");
  made.setPixelSize(75);
  return made;
}

std::filesystem::path file() { return std::filesystem::temp_directory_path() / "qel-bench.pdf"; }
}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "print: 1,000 pages of 200 texts laid out",
                   .work = [] { PrintJob_LayOut(report); },
                   .plain =
                       [] {
                         std::vector<QPicture> made(pages);
                         for (int page = 0; page < pages; ++page) {
                           QPainter g(&made[static_cast<std::size_t>(page)]);
                           g.setFont(font());
                           draw(g, page);
                         }
                       }});
  cases.push_back({.name = "print: 1,000 pages of 200 texts written to a PDF",
                   .work = [] { Document_WritePdf(PrintJob_LayOut(report), file()); },
                   .plain =
                       [] {
                         QPdfWriter pdf(QString::fromStdString(file().string()));
                         pdf.setResolution(600);
                         QPainter g(&pdf);
                         g.setFont(font());
                         for (int page = 0; page < pages; ++page) {
                           if (page) pdf.newPage();
                           draw(g, page);
                         }
                       }});
}

const BenchCases announced{addCases, BenchNeeds::Nothing};
