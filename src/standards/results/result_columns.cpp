#include "standards/results/result_columns.h"

namespace standards {

ResultRow resultRowOf(const SBDefinitions& definitions, const SBLine& line, std::span<const SBResult> results) {
  const SBResult& result = results[line.result];
  const int blanks = 2 * (indentOf(result.standard ? SBLine::Standard : SBLine::Benchmark) + 2);  // blanks are narrow
  return {std::string(blanks, ' ') + line.text, result, SBResult_Symbol(definitions, result)};
}

const std::vector<ListColumn<ResultRow>>& resultColumns() {
  using Row = const ResultRow&;
  static const std::vector<ListColumn<ResultRow>> columns{
      {"Instance", 23, Align::Left, [](Row r) { return r.instance; }},
      {"Year", 6, Align::Left, [](Row r) { return SBYearText(r.result.year); }},
      {"Grade", 6, Align::Right, [](Row r) { return std::to_string(r.result.gradeLevel); }},
      {"Term", 5, Align::Right, [](Row r) { return r.result.term.str(); }},
      {"Date", 10, Align::Right, [](Row r) { return Date_ToText(r.result.date); }},
      {"ID", 6, Align::Right, [](Row r) { return r.symbol; }, "Result"},
      {"%", 6, Align::Right, [](Row r) { return SBResult_Percent(r.result); }, "Result"},
      {"Comment", 0, Align::Left, [](Row r) { return r.result.comment.str(); }},
      {"Teacher", 17, Align::Left, [](Row r) { return r.result.teacher.str(); }}};
  return columns;
}

}  // namespace standards
