#include "standards/transcripts/transcript.h"

#include "platform/alerts.h"
#include "platform/print_stop.h"
#include "platform/progress.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "standards/results/result_columns.h"
#include "students/student_values.h"

namespace standards {
namespace {
constexpr int lineChars = 104;
constexpr const char* transcriptName = "Student Standards & Benchmarks Transcript";

void addResults(TableReport<ResultRow>& report, const SBDefinitions& definitions, std::span<const SBResult> results) {
  const auto add = [&](const SBLine& line) {
    if (line.kind != SBLine::Result) {
      const int at = indentOf(line.kind);
      return report.line({{line.text.empty() ? " " : line.text, at, Align::Left, Bold, lineChars - at}});
    }
    const ResultRow row = resultRowOf(definitions, line, results);
    std::vector<ReportCell> cells = report.cellsOf(row);
    if (!row.result.calculated) cells[SymbolColumn].face = Bold;
    report.addCells(std::move(cells));
  };
  // Headings stay on the page of the first result below them.
  const std::vector<SBLine> all = SBResultLines(definitions, results);
  for (std::span<const SBLine> lines = all; !lines.empty();) {
    const auto headings = std::ranges::find(lines, SBLine::Result, &SBLine::kind) - lines.begin();
    report.together([&] { std::ranges::for_each(lines.first(headings + 1), add); });
    lines = lines.subspan(headings + 1);
  }
}

std::string benchmarkText(const SBDefinitions& definitions, const SBResult& result) {
  if (result.standard) return "** Standard Result **";
  const std::string title = definitions.title(SBKind::Benchmark, result.key);
  return title.empty() ? "" : Fmt("Benchmark %s %s", result.key.group.c_str(), title.c_str());
}

std::optional<FileWriter> fileOfResults(const SBTranscriptRun& run) {  // none: stopped
  Progress progress("Exporting results...", static_cast<int>(run.students.size()), true);
  FileWriter file(Join::Tab, "\r");
  file.add({"FirstName", "LastName", "MiddleName", "StudentNumber", "BirthDate", "SubjectAreaID", "StandardID",
            "BenchmarkGroupID", "BenchmarkID", "InstanceID", "BenchmarkText", "GradeLevel", "Year", "Term", "Date",
            "ResultID", "ResultPercent", "Comment", "Teacher"});
  for (int done = 0; const SBTranscriptRun::Student& student : run.students) {
    if (!progress.Set(done++)) return {};
    const StudentSummaryRecord& s = MemoryList[student.recordNumber];
    const std::string born = Fmt("%2d/%02d/%d", s.BirthMonth, s.BirthDate, s.BirthYear);
    for (const SBResult& r : run.results.of(student.stuRefNum))
      file.add({s.FirstName.str(), s.LastName.str(), s.MiddleName.str(), num(s.StudentID), born, r.key.area.str(),
                r.key.standard.str(), r.key.group.str(), r.key.benchmark.str(), r.key.instance.str(),
                benchmarkText(run.definitions, r), num(r.gradeLevel), SBYearText(r.year), r.term.str(),
                Date_ToText(r.date), SBResult_Symbol(run.definitions, r), SBResult_Percent(r), r.comment.str(),
                r.teacher.str()});
  }
  return file;
}

void writeStandards(const SBDefinitions& definitions) {
  using Row = const SBDefinition&;
  const std::vector<ListColumn<SBDefinition>> columns{
      {"SubjectAreaID", 0, Align::Left, [](Row standard) { return standard.key.area.str(); }},
      {"StandardID", 0, Align::Left, [](Row standard) { return standard.key.standard.str(); }},
      {"StandardText", 0, Align::Left, [](Row standard) { return standard.text.str(); }}};
  const auto all = definitions.all(SBKind::Standard);
  std::vector<SBDefinition> standards(all.begin(), all.end());
  SortSBDefinitions(SBKind::Standard, standards);
  WriteTextFile(columns, standards, "Standards Definitions", "\r", IoErrorCreatingTextFile);
}
}  // namespace

// A report for each student: one for a whole school would double the memory that its pages take.
void DrawTranscripts(const SBTranscriptRun& run) {
  Progress progress("Preparing transcripts...", static_cast<int>(run.students.size()), true);
  bool begun = false;
  for (int done = 0; const SBTranscriptRun::Student& student : run.students) {
    if (!progress.Set(done++)) return PrintJob_Stop();
    const std::span<const SBResult> results = run.results.of(student.stuRefNum);
    if (results.empty()) continue;
    const std::string name = "Name - " + FormatStudentName_Full(MemoryList[student.recordNumber]);
    TableReport<ResultRow> report(resultColumns(), {.name = transcriptName, .titles = {name}});
    addResults(report, run.definitions, results);
    for (int copy = 0; copy < student.copies; ++copy) {
      if (std::exchange(begun, true)) ReportLine_Next();
      report.draw();
    }
  }
}

void PreviewTranscripts(const SBTranscriptRun& run) {
  if (std::ranges::all_of(run.students, [&](const auto& student) { return run.results.of(student.stuRefNum).empty(); }))
    return WarningBox("None of the selected students has standards or benchmarks results.");
  if (PrintJob_Preview([&] { DrawTranscripts(run); }, {.textFile = true, .title = transcriptName}) == Printed::TextFile)
    WriteTranscriptTexts(run);
}

void WriteTranscriptTexts(const SBTranscriptRun& run) {
  if (const std::optional<fs::path> path = AskOutputFile("StndsAndBench Transcript TEXT", "Save Text file as:")) {
    std::optional<FileWriter> file = fileOfResults(run);
    if (!file) return;
    file->save(*path, IoErrorCreatingTextFile);
  }
  writeStandards(run.definitions);
}

}  // namespace standards
