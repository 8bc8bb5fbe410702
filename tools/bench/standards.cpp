// Standards and benchmarks of the elementary school, whose students have 100 results each.
#include <QPainter>
#include <QPicture>
#include <cstdlib>
#include <numeric>

#include "bench.h"
#include "platform/print.h"
#include "session/student_index.h"
#include "standards/query/query_report.h"
#include "standards/transcripts/transcript.h"
#include "students/runs/student_selection.h"
#include "user.h"

namespace {
using namespace standards;

SBDefinitions definitions() {
  std::optional<SBDefinitions> loaded = LoadSBDefinitions();
  if (!loaded) std::exit(1);
  return std::move(*loaded);
}

const SBDefinitions& readOnce() {
  static const SBDefinitions loaded = definitions();
  return loaded;
}

void readRows(std::initializer_list<const TableName*> tables, const std::string& where = "") {
  for (const TableName* table : tables) bareLoop("SELECT * FROM " + SqlName(*table) + where);
}

SBTranscriptRun loadTranscripts() {
  const BenchUser clerk([] {});
  std::optional<SBTranscriptRun> run = SBTranscriptRun::load(SelectStudents({.by = PickBy::All}));
  if (!run) std::exit(1);
  return std::move(*run);
}

void previewTranscripts() {
  const SBTranscriptRun run = loadTranscripts();
  const BenchUser clerk(closePreview);
  PreviewTranscripts(run);
}

void readForTranscripts() {
  readRows({&names::SB_BenchmarkResults, &names::SB_BenchmarkResultsCalculated, &names::SB_StandardResults,
            &names::SB_StandardResultsCalculated, &names::Contacts, &names::StuContactRef});
}

void readAndDrawTranscripts() {
  static const Document laidOut = [] {  // in the first round, which the median leaves out
    const SBTranscriptRun run = loadTranscripts();
    const BenchUser clerk([] {});
    return PrintJob_LayOut([&] { DrawTranscripts(run); });
  }();
  readForTranscripts();
  for (const Page& page : laidOut.pages) {
    QPicture picture;
    QPainter painter(&picture);
    for (const auto& item : page.items)
      if (const auto* text = std::get_if<DrawnText>(&item))
        painter.drawText(text->place.left, text->place.bottom, QString::fromLatin1(text->text.c_str()));
  }
}

SBDefinitions::Family longestList() {  // of instances that one Save can write, under a benchmark that does not exist
  SBDefinitions::Family family{{"BENCH", "1", "1", "1"}, {}};
  for (int course = 1; course < 600; ++course) {
    family.members.push_back({family.parent, std::string(255, 'x')});
    family.members.back().key.instance = SBInstance{true, course}.id();
  }
  return family;
}

void saveAndRemoveDefinitions() {
  static SBDefinitions loaded = definitions();
  static const SBDefinitions::Family full = longestList(), empty{full.parent, {}};
  if (!loaded.replace(SBKind::BenchmarkInstance, {&full, 1}) || !loaded.replace(SBKind::BenchmarkInstance, {&empty, 1}))
    std::exit(1);
}

void writeSameRows() {
  const std::string table = SqlName(names::SB_BenchmarkInstances);
  std::string rows;
  for (int course = 1; course < 600; ++course)
    Str_AppendTo(rows, ",", Fmt("('BENCH','1','1','1','C%03d','%s','')", course, std::string(255, 'x').c_str()));
  SqlErrorList errors;
  SqlDefaultConnection.run(errors, "INSERT INTO " + table + " VALUES " + rows);
  SqlDefaultConnection.run(errors, "DELETE FROM " + table + " WHERE SubjectAreaID='BENCH'");
}

void addQuery(std::vector<BenchCase>& cases, const std::string& name, SBKind item, const SBKey& key, void (*read)()) {
  const Query query{.item = item, .key = key, .results = ResultsToQuery::Best, .cutoff = UINT32_MAX - 1};
  const auto count = [=] {
    std::vector<int> everybody(MemoryList.size() - 1);
    std::iota(everybody.begin(), everybody.end(), 1);
    if (!CountQueryResults(readOnce(), query, everybody)) std::exit(1);
  };
  const auto preview = [=] {
    const BenchUser clerk(closePreview);
    PreviewQuery(readOnce(), query, {});
  };
  const auto readAndShow = [=] {
    bareStudents();
    read();
    previewOneWord();
  };
  cases.push_back({name + " counted", count, read});
  cases.push_back({name + " in the preview", preview, readAndShow});
}

void addCases(std::vector<BenchCase>& cases) {
  addQuery(cases, "standards: Benchmarks Query", SBKind::Benchmark, {"MA", "1", "K-2"}, [] {
    readRows({&names::SB_BenchmarkResults, &names::SB_BenchmarkResultsCalculated},
             " WHERE SubjectAreaID='MA' AND StandardID='1' AND BenchmarkGroupID='K-2'");
  });
  addQuery(cases, "standards: Standards Query", SBKind::Standard, {"ELA"}, [] {
    readRows({&names::SB_StandardResults, &names::SB_StandardResultsCalculated}, " WHERE SubjectAreaID='ELA'");
  });
  cases.push_back({"standards: all transcripts read", loadTranscripts, readForTranscripts});
  cases.push_back({"standards: all transcripts in the preview", previewTranscripts, readAndDrawTranscripts});
  cases.push_back({"standards: 599 definitions saved and removed", saveAndRemoveDefinitions, writeSameRows});
}
}  // namespace

const BenchCases announced{addCases};
