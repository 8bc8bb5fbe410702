#include "testscores/import/result_file.h"

#include <algorithm>
#include <chrono>
#include <map>

#include "platform/files.h"
#include "testscores/import/result_layout.h"

namespace testscores {
namespace {
using Fields = std::vector<std::string>;  // a fixed line is one field

// By TestImportType.
constexpr LayoutOfFile* layouts[] = {ActLayout,       DibelsLayout,    ExploreLayout,   IowaTestsLayout,
                                     IowaTestsLayout, IowaTestsLayout, DsrLayout,       NweaLayout,
                                     PlanLayout,      SatLayout,       SatSubjectLayout};

int lengthOf(const ResultLayout& layout, const Fields& fields) {
  return static_cast<int>(layout.delimiter ? fields.size() : fields.front().size());
}

std::string textAt(const ResultLayout& layout, const Fields& fields, int at, int width) {
  const int length = lengthOf(layout, fields);
  if (at > length) return {};
  if (layout.delimiter) return fields[at - 1].substr(0, width);
  const bool cutThrough = length < layout.length && at + width - 1 > length;  // "2" may be half of "24"
  return cutThrough ? std::string() : fields.front().substr(at - 1, width);
}

ResultLine cutUp(const ResultLayout& layout, const Fields& fields) {
  ResultLine line;
  for (const Cell& cell : layout.cells) {
    const std::string text = textAt(layout, fields, cell.at, cell.width);
    line.*cell.to = cell.blanks == Cell::Trimmed ? text.substr(0, text.find_last_not_of(' ') + 1) : text;
  }
  for (const ValueRun& run : layout.runs) {
    if (std::ssize(line.values) <= run.group) line.values.resize(run.group + 1);
    std::vector<std::string>& items = line.values[run.group];
    items.resize(std::max<std::size_t>(items.size(), run.firstItem + run.count));
    for (int n = 0; n < run.count; ++n)
      items[run.firstItem + n] = textAt(layout, fields, run.at + n * run.step, run.width);
  }
  return line;
}

std::string lengthProblem(const ResultLayout& layout, int length) {
  return Fmt("It has %d %s, but %d are expected.", length, layout.delimiter ? "fields" : "characters", layout.length);
}

bool isUsable(const ResultLayout& layout, int length) {
  if (length < layout.length) return layout.otherLengths == ResultLayout::Any;
  return length == layout.length || layout.otherLengths != ResultLayout::None;
}

int unendedLineOf(std::string_view text) {  // the last line's number if it has no end, otherwise 0
  if (text.ends_with('\r') || text.ends_with('\n')) return 0;
  int number = 1;
  for (std::size_t at = 0; at < text.size(); ++at)
    number += text[at] == '\n' || (text[at] == '\r' && text[at + 1] != '\n');
  return number;
}

// If the file stops without a line end, a last field of "12" may be what is left of a score or an ID of "123".
bool mayBeCutShort(const ResultLayout& layout, const Fields& fields) {
  const int last = lengthOf(layout, fields);
  if (!layout.delimiter || last != layout.length) return false;
  const auto wantsMore = [&](int at, int width) { return at == last && std::ssize(fields.back()) < width; };
  return std::ranges::any_of(layout.cells, [&](const Cell& cell) { return wantsMore(cell.at, cell.width); }) ||
         std::ranges::any_of(layout.runs, [&](const ValueRun& run) {
           return wantsMore(run.at + (run.count - 1) * run.step, run.width);
         });
}

// Fixed lines don't say what they are. The first must be long enough, and the user must recognize its student.
bool checkFirstLine(const ResultLayout& layout, const Fields& fields, ResultFile& file) {
  file.declined = Fmt("The selected file does not seem to contain %s Test Results.", layout.test);
  if (lengthOf(layout, fields) < layout.length) {
    file.refusal = {Fmt("Record is not long enough for an %s results record.", layout.test), file.declined};
    return false;
  }
  const ResultLine first = cutUp(layout, fields);
  file.question =
      Fmt("You are attempting to import %s results.  The first student listed in this file is %s %s. Do you wish to "
          "proceed?",
          layout.results, first.firstName.c_str(), first.lastName.c_str());
  return true;
}

void readLine(const ResultLayout& layout, const Fields& fields, int number, ResultFile& file) {
  const int length = lengthOf(layout, fields);
  if (length != layout.length && (length < layout.length || !isUsable(layout, length)))
    file.problems.push_back({LineProblem::Broken, lengthProblem(layout, length), number});
  if (!isUsable(layout, length)) return;

  ResultLine line = cutUp(layout, fields);
  layout.interpret(line);
  if (!line.refusesFile.empty()) file.refusal = {line.refusesFile};
  for (const LineProblem& problem : line.problems) file.problems.push_back({problem.kind, problem.text, number});
  if (line.leftOut) return;
  if (line.listedAs.empty())
    line.listedAs = Fmt("Gr%02d  %s  %s, %s", Num_FromText(line.grade), line.studentId.c_str(), line.lastName.c_str(),
                        line.firstName.c_str());
  line.line = number;
  file.records.push_back(std::move(static_cast<ResultRecord&>(line)));
}

// The length of nearly all lines if that is a whole record, otherwise 0. A file may have more columns than we know, but
// a single line with another length has gained or lost something, and its values may have moved. A shorter fixed line
// lacks only the blanks at its end.
int usualLengthOf(const ResultLayout& layout, const std::string& text) {
  std::map<int, int> lines;  // by length
  int all = 0;
  bool isHeading = layout.hasHeadings;
  TextReader reader(text);
  for (Fields fields; reader.row(fields, layout.delimiter);) {
    if (std::ranges::all_of(fields, &std::string::empty)) continue;
    if (std::exchange(isHeading, false)) continue;
    ++lines[lengthOf(layout, fields)];
    ++all;
  }
  for (const auto [length, count] : lines)
    if (length >= layout.length && count * 4 > all * 3) return length;
  return 0;
}

void readLines(const ResultLayout& layout, std::string text, ResultFile& file) {
  const int unended = unendedLineOf(text), usual = usualLengthOf(layout, text);
  TextReader reader(std::move(text));
  Fields fields;
  bool first = true;
  for (int number = 1; file.refusal.empty() && reader.row(fields, layout.delimiter); ++number) {
    if (std::ranges::all_of(fields, &std::string::empty)) continue;
    const bool isFirst = std::exchange(first, false);
    if (isFirst && layout.hasHeadings) continue;
    if (isFirst && !layout.delimiter && !checkFirstLine(layout, fields, file)) return;
    const int length = lengthOf(layout, fields);
    const bool hasMoved = usual && (length > usual || (layout.delimiter && length < usual));
    if (number == unended && mayBeCutShort(layout, fields))
      file.problems.push_back(
          {LineProblem::Broken, "It has no line end, so its last value may be cut off.  It was not imported.", number});
    else if (hasMoved && length >= layout.length && isUsable(layout, length))
      file.problems.push_back(
          {LineProblem::Broken,
           Fmt("Its length is %d, but the other lines' length is %d.  It was not imported.", length, usual), number});
    else
      readLine(layout, fields, number, file);
  }
}
}  // namespace

ResultFile ReadResultFile(std::string bytes, const TestImportContext& context) {
  ResultFile file;
  if (bytes.find_first_not_of("\r\n") == bytes.npos) return {.refusal = {"Unexpected line endings.  Call QEL."}};
  const std::optional<ResultLayout> layout = layouts[static_cast<int>(context.type) - 1](bytes, context, file);
  if (!layout) return file;
  if (layout->delimiter)
    std::erase(bytes, '\0');
  else
    std::ranges::replace(bytes, '\0', ' ');
  readLines(*layout, std::move(bytes), file);
  if (file.refusal.empty() && file.records.empty()) {
    file.refusal = {layout->noRecords};
    if (!file.problems.empty())
      file.refusal.front() += Fmt("\n\nLine %d: %s", file.problems.front().line, file.problems.front().text.c_str());
  }
  if (!file.refusal.empty()) file.records.clear();
  return file;
}

std::string_view ResultLine::value(int group, int item) const {
  return group < std::ssize(values) && item < std::ssize(values[group]) ? values[group][item] : std::string_view();
}

void ResultLine::addScore(std::string_view code, std::string_view score, std::string_view comment) {
  scores.push_back({.IsUsed = true, .Test = code, .Score = score, .TestScoresComment = comment});
}

char TabOrComma(std::string_view text) {
  return std::ranges::count(text, '\t') > std::ranges::count(text, ',') ? '\t' : ',';
}

std::vector<std::string> FirstLineOf(const std::string& text, char delimiter) {
  const std::size_t start = std::min(text.find_first_not_of("\r\n"), text.size());
  Fields fields;
  TextReader(text.substr(start, text.find_first_of("\r\n", start) - start)).row(fields, delimiter);
  return fields;
}

int NumberAt(std::string_view text, std::size_t from, std::size_t digits) {
  return from < text.size() ? Num_FromText(text.substr(from, digits)) : 0;
}

Seconds1904 DateOf(int year, int month, int day) {
  if (year < 1904 || year > LastTypedYear || month < 1 || month > 12 || day < 1 || day > 31) return 0;
  if (!(std::chrono::year(year) / month / day).ok()) return 0;
  return Date_RecordToSeconds(
      {static_cast<std::int16_t>(year), static_cast<std::int16_t>(month), static_cast<std::int16_t>(day)});
}
}  // namespace testscores
