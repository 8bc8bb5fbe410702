#pragma once
// The columns in which a student's results are listed, on the screen and in transcripts.
#include <vector>

#include "platform/columns.h"
#include "standards/sb_results.h"

namespace standards {

struct ResultRow {
  std::string instance;  // its name, indented below its heading
  const SBResult& result;
  std::string symbol;
};
ResultRow resultRowOf(const SBDefinitions&, const SBLine&, std::span<const SBResult>);

const std::vector<ListColumn<ResultRow>>& resultColumns();
constexpr std::size_t SymbolColumn = 5;  // bold unless the symbol was calculated

constexpr int indentOf(SBLine::Kind heading) { return 2 * static_cast<int>(heading); }  // characters

}  // namespace standards
