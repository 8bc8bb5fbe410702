#pragma once
// Window: a printed report of title lines and a table. Write it from top to bottom; widths, page breaks and what every
// page repeats are automatic. For a new report, copy attendance/reports/report_by_student.cpp.
//
//   const std::vector<ListColumn<Row>> columns{{"Name", 22, Align::Left, nameOf},
//                                              {"Exc", 5, Align::Right, excusedOf, "Absent"},
//                                              {"Unx", 5, Align::Right, unexcusedOf, "Absent"}};
//   TableReport<Row> report(columns, {.name = "Absences",
//                                     .titles = {Fmt("Day # %d", day)},
//                                     .textFile = [&] { WriteTextFile(fileColumns, rows, "Absences"); }});
//   for (const auto homeroom : Groups_Of(rows, &Row::homeroom)) {  // without groups: report.add(rows)
//     report.newPage({advisorLine(homeroom.front())});             // or report.heading(...)
//     report.add(homeroom);
//     report.rule();
//     report.total("Totals:", 1, sumOf(homeroom));
//   }
//   report.preview();
//
// A column is as wide as the widest of its `chars`, its title and its cells. (`chars`: units of PrintJob.charWidth; a
// letter page has about 106; one is between columns, two between a number and a text.) If the page is too narrow,
// columns first give up what they don't fill. Then long texts in left-aligned columns are shortened with "...", or
// wrapped, but not below `chars`. Then the table is set in smaller type. So a number is never cut. Titles and cells may
// have several lines ('\n').
#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/columns.h"
#include "platform/print.h"

// A text outside the columns.
struct ReportText {
  std::string text;
  int at = 0;  // characters from the left margin; 0: the right margin for Align::Right, the middle for Align::Center
  Align align = Align::Left;
  Face face = Plain;
  int chars = 0;  // it is shortened to this width; 0: never
};

enum class ReportRule { Light, Black, Double };

// One text, several from left to right, or a rule. Texts never overlap: they move right, or go on in the next line. A
// line without text takes no room, so use "" for a title that does not apply; " " is a blank line.
struct ReportLine {
  ReportLine(const char* text) : ReportLine(std::string(text)) {}
  ReportLine(std::string text, int at = 0, Align align = Align::Left, Face face = Plain)
      : texts{{std::move(text), at, align, face}} {}
  ReportLine(std::initializer_list<ReportText> several) : texts(several) {}
  ReportLine(ReportRule kind) : rule(kind) {}

  std::vector<ReportText> texts;
  std::optional<ReportRule> rule;
};

struct ReportCell {
  std::string text;
  Face face = Plain;
  int columns = 1;  // more: the text is left-aligned across that many
};

struct ReportDescription {
  std::string name;                        // of the preview and the PDF; printed at the right end of ReportHeaderLine()
  std::optional<std::string> corner = {};  // printed there instead of the name
  std::vector<ReportLine> titles = {};     // below that line, on every page; they don't repeat the name
  std::string none = {};                   // replaces the headings of a table or newPage() that gets no rows
  PageSetup setup = {};
  std::function<void()> textFile = {}, htmlFile = {};  // write the files that the print dialog then offers
};

namespace reports {
struct Entry;
struct Section;
}  // namespace reports

// The part of TableReport that is the same for all row types. Without columns it is a report of lines.
class Report {
 public:
  explicit Report(ReportDescription, std::vector<TableText::Column> = {});
  Report(Report&&) noexcept;
  ~Report();

  // Starts a new page, unless nothing came before. Its pages have these titles below the report's own.
  void newPage(std::vector<ReportLine> titles = {});
  // Bold, above the rows of a group and again on each further page of it. "" ends the last group.
  void heading(ReportLine);
  void addCells(std::vector<ReportCell>);  // a row; cells that are missing at its end are empty
  void line(ReportLine);                   // between rows: details, remarks, closing lists
  void rule(ReportRule = ReportRule::Light);
  void gap(double lines = 1);          // gaps and rules are left out where a page ends
  void foot(std::vector<ReportLine>);  // at the bottom of the current page, which it ends
  // What `write` adds begins a new page rather than being split: a family, a student with details.
  void together(const std::function<void()>& write);
  // What `write` adds is on every page between two newPage(): a foot() at the bottom, the rest under the headings.
  void onEveryPage(const std::function<void()>& write);
  // Adds another table, on the same page unless that begins with newPage(). Further pages have its titles.
  void append(Report&&);

  Printed preview() const;  // and from there to the printer or into a file
  Printed print() const;    // without the preview
  void draw() const;        // the page procedure, for PrintJob_LayOut

 protected:
  void keepWithLastRow();  // whatever is added next

 private:
  void record(reports::Entry);
  PrintOptions printOptions() const;
  Printed writeChosenFile(Printed) const;

  std::vector<reports::Section> sections_;  // its own, then those appended
};

// Rows become texts as they are added: they need not outlive the call.
template <class Row>
class TableReport : public Report {
 public:
  TableReport(std::vector<ListColumn<Row>> columns, ReportDescription description)
      : Report(std::move(description), Headings_Of(columns)), columns_(std::move(columns)) {}

  void add(const Row& row, Face face = Plain) { addCells(cellsOf(row, face)); }
  void add(std::span<const Row> rows) {
    for (const Row& row : rows) add(row);
  }

  // Bold, and never the first row of a page. The label replaces the first `labelColumns` columns, which are not asked
  // for their text.
  void total(std::string label, int labelColumns, const Row& sums) {
    std::vector<ReportCell> cells = cellsOf(sums, Bold, labelColumns);
    if (labelColumns > 0) cells.insert(cells.begin(), {std::move(label), Bold, labelColumns});
    keepWithLastRow();
    addCells(std::move(cells));
  }

  // For addCells, when single cells of a row should differ.
  std::vector<ReportCell> cellsOf(const Row& row, Face face = Plain, int firstColumn = 0) const {
    std::vector<ReportCell> cells;
    cells.reserve(columns_.size());
    for (const ListColumn<Row>& column : std::span(columns_).subspan(firstColumn))
      cells.push_back({column.text(row), face});
    return cells;
  }

 private:
  std::vector<ListColumn<Row>> columns_;
};

// Sorted rows, split wherever the key changes. The key is a member or a function of a row.
template <class Row, class Key>
std::vector<std::span<const Row>> Groups_Of(const std::vector<Row>& rows, Key key) {
  std::vector<std::span<const Row>> groups;
  for (std::size_t first = 0, next = 1; first < rows.size(); ++next) {
    if (next < rows.size() && std::invoke(key, rows[next]) == std::invoke(key, rows[first])) continue;
    groups.emplace_back(&rows[first], next - first);
    first = next;
  }
  return groups;
}

// For page procedures that draw their own body: the same head on every page as a Report has, or just its first line.
void ReportPage_SetTitles(std::string corner, std::vector<ReportLine> titles);
void ReportPage_DrawFirstLine(const std::string& corner);
