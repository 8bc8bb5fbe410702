// Standards and benchmarks.
#include "forms/standards_cards/standards_card_designer.h"
#include "forms/standards_cards/standards_card_run.h"
#include "shell/commands.h"
#include "standards/catalog/catalog.h"
#include "standards/editors/definition_editor.h"
#include "standards/editors/prior_year.h"
#include "standards/query/query_dialog.h"
#include "standards/results/results_window.h"

namespace {
using enum Right;
using enum SBKind;
constexpr Login Building = Login::Building;  // only buildings have definitions and results

constexpr Command definitions[] = {
    {18301, "Edit Subject Areas", Run<EditSBDefinitions<SubjectArea>>, {}, Building},
    {18302, "Edit Standards", Run<EditSBDefinitions<Standard>>, {}, Building},
    {18303, "Edit Standard Instances", Run<EditSBDefinitions<StandardInstance>>, {}, Building},
    {18304, "Edit Benchmark Groups", Run<EditSBDefinitions<BenchmarkGroup>>, {}, Building},
    {18305, "Edit Benchmarks", Run<EditSBDefinitions<Benchmark>>, {}, Building},
    {18306, "Edit Benchmark Instances", Run<EditSBBenchmarkInstances>, {}, Building},
    Line,
    {18308, "Edit Result Symbols and Cutoffs", Run<EditSBDefinitions<ResultDef>>, {}, Building},
    Line,
    {18310, "Import Standards and Benchmarks Definitions from Prior Year", Run<ImportSBDefinitionsFromPriorYear>,
     Changes(StandardsAndBenchmarks), Building},
};
constexpr Command results[] = {
    {18401, "Edit Student Standards and Benchmarks Results", Run<OpenSBStudentResultsWindow>, {}, Building}};
constexpr Command reports[] = {
    {18501, "Benchmarks Query", Run<RunBenchmarksQuery>, {}, Building},
    {18502, "Standards Query", Run<RunStandardsQuery>, {}, Building},
    Line,
    {18504, "Design Report Cards", Run<DesignSBReportCardsCommand>, Changes(StandardsAndBenchmarks), Building},
    {18505, "Print Standards and Benchmarks Transcripts", Run<PrintSBTranscriptsCommand>, {}, Building},
    {18506, "Standards and Benchmarks Catalog", Run<SBCatalogCommand>, {}, Building},
};
}  // namespace

const CommandMenu StandardsMenu{"Definitions", definitions, Reads(StandardsAndBenchmarks)},
    StandardsResultsMenu{"Student", results, Reads(StandardsAndBenchmarks)},
    StandardsReportsMenu{"Reports", reports, Reads(StandardsAndBenchmarks)};
