#include "state/iowa/student_history.h"

#include "reports/file_layout.h"
#include "session/session.h"
#include "students/student_values.h"

namespace {
struct Span {
  int left, right;
};

std::vector<Span> placesOf(const TableText& table) {
  int characters = -1;  // one between two columns
  for (const auto& column : table.columns) characters += column.chars + 1;
  const auto x = [&](int at) { return PrintJob.textLeft + at * (PrintJob.pageWidth - PrintJob.textLeft) / characters; };
  std::vector<Span> places;
  for (int at = 0; const auto& column : table.columns) {
    places.push_back({x(at), x(at + column.chars)});
    at += column.chars + 1;
  }
  return places;
}

void printLine(const TableText& table, const std::function<std::string(std::size_t column)>& text) {
  for (std::size_t n = 0; const Span& place : placesOf(table)) {
    const Align align = table.columns[n].align;
    ReportText_At(align == Align::Right ? place.right : place.left, align,
                  Text_TruncateToWidth(place.right - place.left, text(n++)));
  }
  PrintJob.lineY += PrintJob.lineHeight;
}

void printGroupHeading(Span span, const std::string& title) {
  const int middle = (span.left + span.right) / 2, half = Text_PixelWidth(title) / 2 + PrintJob.charWidth;
  const int y = PrintJob.lineY + PrintJob.lineHeight * 45 / 100;
  ReportText_At(middle, Align::Center, title);
  if (span.right - span.left < 2 * half) return;
  Pen_SetColor(PenGray);
  for (const Span rule : {Span{span.left, middle - half}, Span{middle + half, span.right}}) {
    Pen_Move(rule.left, y);
    Pen_Line(rule.right, y);
  }
}

void printHeadings(const std::string& title, const HistoryPage& page) {
  for (const std::string& line : {ReportHeaderLine(), title}) {
    ReportText_At(PrintJob.textLeft, Align::Left, line);
    PrintJob.lineY += 2 * PrintJob.lineHeight;
  }
  const std::vector<Span> places = placesOf(page.table);
  for (const HeadingGroup& group : page.groups)
    printGroupHeading({places[group.first].left, places[group.last].right}, group.title);
  for (const bool upper : {true, false})
    printLine(page.table, [&](std::size_t column) {
      const std::string& lines = page.table.columns[column].title;
      const std::size_t second = lines.find('\n') + 1;
      return upper ? lines.substr(0, second ? second - 1 : 0) : lines.substr(second);
    });
  ReportLine_Rule();
  PrintJob.lineY += PrintJob.lineHeight;
}

void printHistory(const std::string& title, const HistoryPage& page) {
  printHeadings(title, page);  // not as the page's header, which is not printed without rows
  for (int row = 0; row < page.table.rows; ++row) {
    if (PrintJob.pageHeight - PrintJob.lineY < 3 * PrintJob.lineHeight) {
      ReportLine_Next();
      printHeadings(title, page);
    }
    printLine(page.table, [&](std::size_t column) { return page.table.text(row, static_cast<int>(column)); });
  }
}
}  // namespace

void PrintStudentHistory(const std::string& kind, const StudentSummaryRecord& student, const HistoryPage& page,
                         const TableText& filed) {
  const std::string title = kind + " History for " + FormatStudentName_LastFirst(student);
  if (PrintJob_Preview([&] { printHistory(title, page); }, {.setup = page.setup, .textFile = true}) ==
      Printed::TextFile)
    WriteTextFile(filed, kind + "_History_Export", "\r", {student.LastName.str(), student.FirstName.str()},
                  "Error creating TEXT file.");
}
