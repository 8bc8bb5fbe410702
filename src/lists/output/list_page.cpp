#include "lists/output/list_page.h"

#include <algorithm>
#include <cmath>

#include "platform/print.h"
#include "reports/table_report.h"

namespace {
constexpr int betweenColumns = 2, betweenBlocks = 5, numberWidth = 4, indent = 7;
constexpr int fewestParagraphLines = 3, mostParagraphLines = 4;

int chars(double count) { return static_cast<int>(count * PrintJob.charWidth); }
int fromLeft(double count) { return PrintJob.leftMargin + chars(count); }
int fromText(double count) { return PrintJob.textLeft + chars(count); }

void drawUpTo(int right, int x, std::string_view text) {
  ReportText_At(x, Align::Left, Text_TruncateToWidth(right - x, text));
}

void drawSortsAndRanges(const ListPage& page) {
  const int top = PrintJob.lineY;
  if (!page.sorts.empty()) ReportText_At(fromLeft(2), Align::Left, "Sort(s):");
  for (const std::string& sort : page.sorts) {
    drawUpTo(fromLeft(31.5), fromLeft(11), sort);
    ReportLine_Down(1);
  }
  const int belowSorts = std::exchange(PrintJob.lineY, top);
  if (!page.ranges.empty()) ReportText_At(fromLeft(32), Align::Left, "Range(s):");
  for (const CriterionHeading& range : page.ranges) {
    drawUpTo(PrintJob.pageWidth, fromLeft(41), range.text);
    ReportLine_Down(1);
    if (range.secondLine.empty()) continue;
    drawUpTo(PrintJob.pageWidth, fromLeft(43), range.secondLine);
    ReportLine_Down(1);
  }
  PrintJob.lineY = std::max(PrintJob.lineY, belowSorts);
}

void drawStatistics(const std::vector<ListStatLine>& lines) {
  struct Figure {
    const char* label;
    double sevenths;
    double ListStatLine::*value;
  };
  constexpr Figure figures[] = {{"Minimum:", 2, &ListStatLine::minimum},
                                {"Maximum:", 3.25, &ListStatLine::maximum},
                                {"Mean:", 4.5, &ListStatLine::mean},
                                {"Median:", 5.5, &ListStatLine::median}};
  const int seventh = (PrintJob.pageWidth - PrintJob.leftMargin) / 7;
  ReportLine_Down(0.5);
  ReportLine_Rule(PenLightGray);
  ReportLine_Down(1);
  for (const ListStatLine& line : lines) {
    drawUpTo(PrintJob.leftMargin + 2 * seventh, fromLeft(6), line.label);
    for (const Figure& figure : figures) {
      const int x = PrintJob.leftMargin + static_cast<int>(figure.sevenths * seventh);
      const std::string value = Fmt("%0.3f", line.*figure.value);
      ReportText_At(x, Align::Left, figure.label);
      const int room = std::max(chars(7), Text_PixelWidth(value) + chars(0.5));
      ReportText_At(x + Text_PixelWidth(figure.label) + room, Align::Right, value);
    }
    ReportLine_Down(1);
  }
  ReportLine_Down(0.5);
  ReportLine_Rule(PenLightGray);
  ReportLine_Down(0.5);
}

// Where the columns are on the current paper.
class Layout {
 public:
  explicit Layout(const ListPage& page) : page_(page) {
    const int lineLength = (PrintJob.pageWidth - PrintJob.leftMargin) / PrintJob.charWidth - 2;
    int used = page.numbered ? numberWidth : 0;
    int x = fromText(page.numbered ? numberWidth + betweenColumns : 0);
    for (const ListPageColumn& column : page.columns) {
      const int width = widthOf(column);
      const bool newLine = used + width > lineLength;
      if (newLine) {
        used = indent;
        x = fromText(indent);
        indented_ = true;
      }
      const ListPageCell& first = column.cells.front();
      if (first.align == Align::Right && first.at == 0) x = std::max(x, fromLeft(betweenColumns));  // not in the margin
      places_.push_back({x, width, newLine});
      used += width + betweenColumns;
      x += chars(width + betweenColumns);
    }
    blockWidth_ = x - PrintJob.textLeft + chars(betweenBlocks);
    const int room = PrintJob.pageWidth - PrintJob.textLeft + chars(betweenColumns + betweenBlocks);
    blocks_ = indented_ ? 1 : std::max(1, std::min(page.blocks, room / blockWidth_));
  }

  void drawHeadings() const {
    ReportLine_Down(1);
    for (int block = 0; block < blocks_; ++block) drawRow(headings, block);
    ReportLine_Down(1);
    ReportLine_Rule(PenLightGray);
    ReportLine_Down(1);
  }

  void drawRows() const {
    if (!indented_) return drawInBlocks();
    for (int row = 0; row < page_.rows; ++row) {
      ReportPage_Need(linesOf(row));
      drawRow(row, 0);
      ReportLine_Down(1);
    }
  }

 private:
  static constexpr int headings = -1;  // in place of a row
  struct Place {
    int x, width;
    bool newLine;
  };

  // Headings of plain columns are never cut.
  static int widthOf(const ListPageColumn& column) {
    if (column.cells.size() != 1) return column.width;
    const double heading = static_cast<double>(Text_PixelWidth(column.cells[0].heading)) / PrintJob.charWidth;
    return std::max(column.width, static_cast<int>(std::ceil(heading - (betweenColumns - 0.5))));
  }

  void drawInBlocks() const {
    for (int first = 0; first < page_.rows;) {
      if (first > 0) ReportLine_Next();
      const int lines = std::max(1, (PrintJob.pageHeight - PrintJob.lineY) / PrintJob.lineHeight);
      for (int line = 0; line < lines && first + line < page_.rows; ++line) {
        for (int block = 0; block < blocks_; ++block)
          if (const int row = first + block * lines + line; row < page_.rows) drawRow(row, block);
        ReportLine_Down(1);
      }
      first += lines * blocks_;
    }
  }

  int paragraphLines(std::size_t column, int row) const {
    const auto lines =
        Text_WrapToWidth(PrintJob.pageWidth - places_[column].x, page_.columns[column].cells[0].text(row));
    return std::clamp(static_cast<int>(lines.size()), fewestParagraphLines, mostParagraphLines);
  }

  int linesOf(int row) const {
    int lines = 1;
    for (std::size_t column = 0; column < places_.size(); ++column)
      lines += places_[column].newLine + (page_.columns[column].isParagraph ? paragraphLines(column, row) - 1 : 0);
    return lines;
  }

  // Leaves lineY on the row's last line.
  void drawRow(int row, int block) const {
    const int shift = block * blockWidth_;
    if (page_.numbered)
      ReportText_At(fromText(numberWidth) + shift, Align::Right, row == headings ? "#" : std::to_string(row + 1));
    for (std::size_t n = 0; n < places_.size(); ++n) {
      const ListPageColumn& column = page_.columns[n];
      if (places_[n].newLine) ReportLine_Down(1);
      if (column.isParagraph && row != headings) {
        const int lines = paragraphLines(n, row), top = PrintJob.lineY;
        Text_DrawInBox({places_[n].x, top, PrintJob.pageWidth, top + lines * PrintJob.lineHeight},
                       column.cells[0].text(row));
        ReportLine_Down(lines - 1);
      } else {
        for (const ListPageCell& cell : column.cells) drawCell(cell, n, row, shift);
      }
    }
  }

  void drawCell(const ListPageCell& cell, std::size_t column, int row, int shift) const {
    std::string text = row == headings ? cell.heading : cell.text ? cell.text(row) : "";
    if (cell.dotForZero && !indented_ && row != headings && text == "0") text = ".";
    if (text.empty()) return;
    const Place& place = places_[column];
    const bool endsLine = blocks_ == 1 && (column + 1 == places_.size() || places_[column + 1].newLine);
    const int room = cell.align == Align::Right ? chars(cell.at + betweenColumns)
                     : endsLine                 ? PrintJob.pageWidth - place.x
                                                : chars(place.width + betweenColumns - 0.5);
    ReportText_At(place.x + shift + chars(cell.at), cell.align, Text_TruncateToWidth(room, text));
  }

  const ListPage& page_;
  std::vector<Place> places_;
  bool indented_ = false;
  int blocks_ = 1, blockWidth_ = 0;
};
}  // namespace

void ListPage_DrawHeader(const ListPage& page) {
  if (page.drawHeader) return page.drawHeader();
  ReportPage_DrawFirstLine(page.title);
  drawSortsAndRanges(page);
  if (!page.statistics.empty()) drawStatistics(page.statistics);
}

void ListPage_DrawRows(const ListPage& page) {
  const Layout layout(page);
  ReportPage_SetHeader([&page, layout] {
    ListPage_DrawHeader(page);
    layout.drawHeadings();
  });
  layout.drawRows();
}
