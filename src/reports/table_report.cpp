#include "reports/table_report.h"

#include <algorithm>

#include "reports/layout/report_entries.h"

using reports::Entry;

Report::Report(ReportDescription description, std::vector<TableText::Column> columns) {
  sections_.push_back({std::move(description), std::move(columns)});
}
Report::Report(Report&&) noexcept = default;
Report::~Report() = default;

void Report::record(Entry entry) { sections_.front().entries.push_back(std::move(entry)); }

void Report::newPage(std::vector<ReportLine> titles) { record({.kind = Entry::NewPage, .lines = std::move(titles)}); }
void Report::addCells(std::vector<ReportCell> cells) { record({.kind = Entry::Row, .cells = std::move(cells)}); }
void Report::line(ReportLine line) { record({.kind = Entry::Line, .lines = {std::move(line)}}); }
void Report::rule(ReportRule kind) { line(kind); }
void Report::gap(double lines) { record({.kind = Entry::Gap, .gap = lines}); }
void Report::foot(std::vector<ReportLine> lines) { record({.kind = Entry::Foot, .lines = std::move(lines)}); }

void Report::heading(ReportLine line) {
  for (ReportText& text : line.texts)
    if (text.face == Plain) text.face = Bold;
  record({.kind = Entry::Heading, .lines = {std::move(line)}, .withNext = true});
}

void Report::together(const std::function<void()>& write) {
  std::vector<Entry>& entries = sections_.front().entries;
  const std::size_t first = entries.size();
  write();
  for (std::size_t n = first; n + 1 < entries.size(); ++n) entries[n].withNext = true;
}

void Report::onEveryPage(const std::function<void()>& write) {
  std::vector<Entry>& entries = sections_.front().entries;
  const std::size_t first = entries.size();
  write();
  for (Entry& entry : std::span(entries).subspan(first)) entry.onEveryPage = true;
}

void Report::keepWithLastRow() {
  std::vector<Entry>& entries = sections_.front().entries;
  for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
    entry->withNext = true;
    if (entry->kind == Entry::Row || entry->kind == Entry::NewPage) return;
  }
}

void Report::append(Report&& next) { std::ranges::move(next.sections_, std::back_inserter(sections_)); }

void Report::draw() const { reports::drawSections(sections_); }

PrintOptions Report::printOptions() const {
  const ReportDescription& description = sections_.front().description;
  return {.setup = description.setup,
          .textFile = description.textFile != nullptr,
          .htmlFile = description.htmlFile != nullptr,
          .title = description.name};
}

Printed Report::writeChosenFile(Printed choice) const {
  if (choice == Printed::TextFile) sections_.front().description.textFile();
  if (choice == Printed::HtmlFile) sections_.front().description.htmlFile();
  return choice;
}

Printed Report::preview() const {
  return writeChosenFile(PrintJob_Preview([this] { draw(); }, printOptions()));
}

Printed Report::print() const {
  return writeChosenFile(PrintJob_Print([this] { draw(); }, printOptions()));
}
