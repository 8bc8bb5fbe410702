#include "standards/catalog/catalog.h"

#include "platform/fields.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/course_table.h"
#include "session/rights.h"
#include "standards/sb_definitions.h"

namespace {
using enum SBKind;

enum class Arrangement { ByStandard = 1, ByGroup };
struct CatalogOptions {
  Arrangement arrangement = Arrangement::ByStandard;
  bool standardInstances = false, benchmarkInstances = false;
  bool operator==(const CatalogOptions&) const = default;
};

std::optional<CatalogOptions> askOptions() {
  const DlgScope dialog(387);
  Fields<CatalogOptions> fields({
      Field_Choice(2701, &CatalogOptions::arrangement, {"Subject Area", "Benchmark Group"}),
      Field_Check(1001, &CatalogOptions::standardInstances),
      Field_Check(1002, &CatalogOptions::benchmarkInstances),
  });
  CatalogOptions options;
  fields.Show(options);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (fields.Accept(hit, options) && hit == OK) return options;
  }
}

// Passes definitions on, with the instances that were asked for.
struct Walk {
  const SBDefinitions& definitions;
  const CatalogOptions& options;
  std::function<void(SBKind, const SBDefinition&)> take;

  void standard(const SBDefinition& standard) const {
    take(Standard, standard);
    if (options.standardInstances) instances(StandardInstance, standard);
  }
  void benchmarks(std::span<const SBDefinition> benchmarks) const {
    for (const SBDefinition& benchmark : benchmarks) {
      take(Benchmark, benchmark);
      if (options.benchmarkInstances) instances(BenchmarkInstance, benchmark);
    }
  }
  void instances(SBKind kind, const SBDefinition& parent) const {
    for (const SBDefinition& instance : definitions.list(kind, parent.key)) take(kind, instance);
  }
  std::span<const SBDefinition> benchmarksOf(const SBDefinition& standard, const SBDefinition& group) const {
    return definitions.list(Benchmark, {standard.key.area, standard.key.standard, group.key.group});
  }
};

// The printed catalog

struct Place {  // of a definition's line, in inches from the margin
  double id;
  Align idAlign;
  double text;
  Face face;
};
using Places = Place[6];  // in the order of SBKind
constexpr Places byStandard = {{0.15, Align::Left, 0.75, Bold},   {0.45, Align::Left, 1.0, Bold},
                               {0.6, Align::Left, 2.65, Italic},  {0.6, Align::Left, 1.2, Plain},
                               {1.45, Align::Right, 1.55, Plain}, {1.9, Align::Left, 3.85, Italic}},
                 byGroup = {{0.15, Align::Left, 0.75, Bold},   {1.05, Align::Right, 1.15, Bold},
                            {1.05, Align::Left, 2.95, Italic}, {0.45, Align::Left, 1.05, Plain},
                            {1.45, Align::Right, 1.55, Plain}, {1.9, Align::Left, 3.85, Italic}};

void drawLine(const Places& places, SBKind kind, const SBDefinition& definition) {
  const Place& place = places[static_cast<std::size_t>(kind)];
  const auto at = [](double inches) {
    return PrintJob.leftMargin + static_cast<int>(inches * PrintJob.pixelsPerInchX);
  };
  const auto id = SBKind_Id(kind);
  Text_SetFace(place.face);
  const int room = PrintJob.pageWidth - PrintJob.charWidth - at(place.text);
  const std::vector<std::string> lines = Text_WrapToWidth(room, definition.text);
  Text_SetFace(Plain);
  ReportPage_Need(std::max<double>(lines.size(), 3));
  Text_SetFace(place.face);
  ReportText_At(at(place.id), place.idAlign,
                id == &SBKey::instance ? SBInstance_Label(definition.key.*id) : (definition.key.*id).str());
  for (const std::string& line : lines) {
    ReportText_At(at(place.text), Align::Left, line);
    PrintJob.lineY += PrintJob.lineHeight;
  }
  if (lines.empty()) PrintJob.lineY += PrintJob.lineHeight;
  Text_SetFace(Plain);
}

void skipLine() { PrintJob.lineY += PrintJob.lineHeight; }

void drawByStandard(const Walk& walk, std::span<const SBDefinition> standards) {
  for (const SBDefinition& standard : standards) {
    walk.standard(standard);
    bool anyGroup = false;
    for (const SBDefinition& group : walk.definitions.list(BenchmarkGroup)) {
      const auto benchmarks = walk.benchmarksOf(standard, group);
      if (benchmarks.empty()) continue;
      anyGroup = true;
      walk.take(BenchmarkGroup, group);
      walk.benchmarks(benchmarks);
      skipLine();
    }
    if (!anyGroup) skipLine();
  }
  if (standards.empty()) skipLine();
}

void drawByGroup(const Walk& walk, std::span<const SBDefinition> standards) {
  for (const SBDefinition& group : walk.definitions.list(BenchmarkGroup)) {
    walk.take(BenchmarkGroup, group);
    for (const SBDefinition& standard : standards) {
      walk.standard(standard);
      walk.benchmarks(walk.benchmarksOf(standard, group));
      skipLine();
    }
  }
}

std::string instancesText(const CatalogOptions& options) {
  std::string kinds = options.standardInstances ? "Standards" : "";
  if (options.benchmarkInstances) Str_AppendTo(kinds, " and ", "Benchmarks");
  return kinds.empty() ? "" : "Include Instances for " + kinds;
}

constexpr const char* catalogName = "Standards and Benchmarks Catalog";

void drawCatalog(const SBDefinitions& definitions, const CatalogOptions& options) {
  const bool groupsFirst = options.arrangement == Arrangement::ByGroup;
  ReportPage_SetTitles(catalogName, {{{groupsFirst ? "Sort by Benchmark Group" : "Sort by Standard"},
                                      {"Report Date: " + Date_ToText(Date_Now()), 0, Align::Right}},
                                     instancesText(options),
                                     ReportRule::Black});
  const Walk walk{definitions, options, [&](SBKind kind, const SBDefinition& definition) {
                    drawLine(groupsFirst ? byGroup : byStandard, kind, definition);
                  }};
  for (const SBDefinition& area : definitions.list(SubjectArea)) {
    walk.take(SubjectArea, area);
    (groupsFirst ? drawByGroup : drawByStandard)(walk, definitions.list(Standard, area.key));
    ReportLine_Rule(PenLightGray);
    PrintJob.lineY += PrintJob.lineHeight * 3 / 2;
  }
}

// The text file is arranged by standard, and has every group under each of them.
void writeTextFile(const SBDefinitions& definitions, const CatalogOptions& options) {
  constexpr const char* recordTypes[] = {"SA", "ST", "STI", "BG", "B", "BI"};  // in the order of SBKind
  const std::optional<fs::path> path = AskOutputFile("Standards_Benchmarks_Catalog", "Save Text file as:");
  if (!path) return;
  FileWriter file(Join::Tab, "\r");
  file.add({"Record Type", "Subject Area ID", "Standard ID", "Standard Instance ID", "Benchmark Group ID",
            "Benchmark ID", "Benchmark Instance ID", "Text"});
  for (const SBDefinition& area : definitions.list(SubjectArea)) {
    const Walk walk{
        definitions, options, [&](SBKind kind, const SBDefinition& definition) {
          const SBKey& key = definition.key;
          file.add({recordTypes[static_cast<std::size_t>(kind)], area.key.area.str(), key.standard.str(),
                    kind == StandardInstance ? key.instance.str() : "", key.group.str(), key.benchmark.str(),
                    kind == BenchmarkInstance ? key.instance.str() : "", definition.text.str()});
        }};
    walk.take(SubjectArea, area);
    for (const SBDefinition& standard : definitions.list(Standard, area.key)) {
      walk.standard(standard);
      for (const SBDefinition& group : definitions.list(BenchmarkGroup)) {
        walk.take(BenchmarkGroup, group);
        walk.benchmarks(walk.benchmarksOf(standard, group));
      }
    }
  }
  file.save(*path, IoErrorCreatingTextFile);
}
}  // namespace

void SBCatalogCommand() {
  if (!MayRead(Right::StandardsAndBenchmarks)) return;
  const std::optional<CatalogOptions> options = askOptions();
  const std::optional<SBDefinitions> definitions = options ? LoadSBDefinitions() : std::nullopt;
  if (!definitions || !CheckSBDefinitionsExist(*definitions, SubjectArea) ||
      !CheckSBDefinitionsExist(*definitions, BenchmarkGroup) || !LoadCourseData())
    return;
  const auto draw = [&] { drawCatalog(*definitions, *options); };
  if (PrintJob_Preview(draw, {.textFile = true, .title = catalogName}) == Printed::TextFile)
    writeTextFile(*definitions, *options);
}
