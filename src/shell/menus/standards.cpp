// Standards and benchmarks.
#include "forms/standards_cards/standards_card_designer.h"
#include "shell/commands.h"

namespace {
using enum Right;

constexpr Command definitions[] = {
    {18301, "Edit Subject Areas"},
    {18302, "Edit Standards"},
    {18303, "Edit Standard Instances"},
    {18304, "Edit Benchmark Groups"},
    {18305, "Edit Benchmarks"},
    {18306, "Edit Benchmark Instances"},
    Line,
    {18308, "Edit Result Symbols and Cutoffs"},
    Line,
    {18310, "Import Standards and Benchmarks Definitions from Prior Year", nullptr, Changes(StandardsAndBenchmarks)},
};
constexpr Command results[] = {{18401, "Edit Student Standards and Benchmarks Results"}};
constexpr Command reports[] = {
    {18501, "Benchmarks Query"},
    {18502, "Standards Query"},
    Line,
    {18504, "Design Report Cards", Run<DesignSBReportCardsCommand>, Changes(StandardsAndBenchmarks)},
    {18505, "Print Standards and Benchmarks Transcripts"},
    {18506, "Standards and Benchmarks Catalog"},
};
}  // namespace

const CommandMenu StandardsMenu{"Definitions", definitions, Reads(StandardsAndBenchmarks)},
    StandardsResultsMenu{"Student", results, Reads(StandardsAndBenchmarks)},
    StandardsReportsMenu{"Reports", reports, Reads(StandardsAndBenchmarks)};
