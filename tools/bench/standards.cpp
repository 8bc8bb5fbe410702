// Standards and benchmarks of the elementary school, whose students have 100 results each.
#include <cstdlib>

#include "bench.h"
#include "session/student_index.h"
#include "standards/query/query_report.h"
#include "standards/transcripts/transcript.h"
#include "students/student_selection.h"
#include "user.h"

namespace {
using namespace standards;

void closePreview() { Dlg_Front()->findChild<QPushButton*>("cancel_2")->click(); }

SBDefinitions definitions() {
  std::optional<SBDefinitions> loaded = LoadSBDefinitions();
  if (!loaded) std::exit(1);
  return std::move(*loaded);
}

void readRows(std::initializer_list<const TableName*> tables, const std::string& where = "") {
  for (const TableName* table : tables) bareLoop("SELECT * FROM " + SqlName(*table) + where);
}

void query(SBKind item, const SBKey& key) {
  static const SBDefinitions loaded = definitions();
  const BenchUser clerk(closePreview);
  PreviewQuery(loaded, {.item = item, .key = key, .results = ResultsToQuery::Best, .cutoff = UINT32_MAX - 1}, {});
}

SBTranscriptRun loadTranscripts() {
  std::optional<SBTranscriptRun> run = SBTranscriptRun::load(SelectStudents({.by = PickBy::All}));
  if (!run) std::exit(1);
  return std::move(*run);
}

void previewTranscripts() {
  const BenchUser clerk(closePreview);
  PreviewTranscripts(loadTranscripts());
}

void readForTranscripts() {
  readRows({&names::SB_BenchmarkResults, &names::SB_BenchmarkResultsCalculated, &names::SB_StandardResults,
            &names::SB_StandardResultsCalculated, &names::Contacts, &names::StuContactRef});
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

void students() {
  if (MemoryList.size() < 2) RefreshMemoryList();
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"standards: Benchmarks Query",
                   [] {
                     query(SBKind::Benchmark, {"MA", "1", "K-2"});
                   },
                   [] {
                     readRows({&names::SB_BenchmarkResults, &names::SB_BenchmarkResultsCalculated},
                              " WHERE SubjectAreaID='MA' AND StandardID='1' AND BenchmarkGroupID='K-2'");
                   },
                   students});
  cases.push_back(
      {"standards: Standards Query", [] { query(SBKind::Standard, {"ELA"}); },
       [] {
         readRows({&names::SB_StandardResults, &names::SB_StandardResultsCalculated}, " WHERE SubjectAreaID='ELA'");
       },
       students});
  cases.push_back({"standards: all transcripts read", loadTranscripts, readForTranscripts, students});
  cases.push_back({"standards: all transcripts in the preview", previewTranscripts, readForTranscripts, students});
  cases.push_back({"standards: 599 definitions saved and removed", saveAndRemoveDefinitions, writeSameRows});
}
}  // namespace

const BenchCases announced{addCases};
