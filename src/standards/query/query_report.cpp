#include "standards/query/query_report.h"

#include "platform/alerts.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"

namespace standards {
namespace {
constexpr std::size_t symbolsInALine = 7, filterLines = 6, resultsBetweenRules = 3;
constexpr int filterNoteAt = 52, lineChars = 104;

struct Outcome {
  const SBDefinitions& definitions;
  const Query& query;
  const DemographicFilter& filter;
  const QueryCounts& counts;

  bool ofBenchmarks() const { return query.item == SBKind::Benchmark; }
  bool byInstance() const { return query.order == QueryOrder::ByInstance; }
  const char* noun() const { return ofBenchmarks() ? "Benchmark" : "Standard"; }
  std::span<const SBDefinition> symbols() const { return definitions.list(SBKind::ResultDef, query.key); }
  std::string title(SBKind kind) const { return definitions.title(kind, query.key); }
  std::string itemText(const Tally& tally) const { return definitions.title(query.item, tally.key); }
  std::string cutoffText() const { return Date_ToText(query.cutoff + 1); }  // works for date 0, too
  const char* resultsText() const {
    constexpr const char* texts[] = {"All Results Used", "Best Results Only", "Most Recent Results Only"};
    return texts[static_cast<int>(query.results) - 1];
  }
  const char* inactiveText() const { return query.inactive ? "Inactive Students Included" : ""; }
  std::string instanceText(const Tally& tally) const {
    const SBId& id = tally.key.instance;
    if (id.view().starts_with('C')) return Fmt("%3s %s", id.c_str() + 1, SBInstance_Name(id).c_str());
    return ofBenchmarks() ? SBInstance_Label(id) : Fmt("Grade %s", id.c_str() + 1);
  }
};

std::string percentOf(const Tally& tally, std::size_t place) {
  return Fmt("%.1f", tally.total ? 100.0 * tally.counts[place] / tally.total : 0);
}

// The printed report

std::vector<ReportLine> titlesOf(const Outcome& o) {
  const auto line = [&](std::string what, const char* filterNote, std::string right) -> ReportLine {
    const int room = o.filter.active ? filterNoteAt - 2 : lineChars - 26;
    return {{.text = std::move(what), .chars = room},
            {o.filter.active ? filterNote : "", filterNoteAt},
            {std::move(right), 0, Align::Right}};
  };
  const auto above = [&](const char* label, SBKind kind) { return o.ofBenchmarks() ? label + o.title(kind) : ""; };
  return {line("Subject Area: " + o.title(SBKind::SubjectArea), "", "Cutoff Date: " + o.cutoffText()),
          line(above("Standard: ", SBKind::Standard), "Demographic Filter Used", o.resultsText()),
          line(above("Benchmark Group: ", SBKind::BenchmarkGroup), "Settings Listed Below", o.inactiveText())};
}

struct TallyRow {
  std::string label;
  const Tally& tally;
};

// Each symbol has a count and a percentage. From the eighth on, they are below the first seven.
std::vector<ListColumn<TallyRow>> tallyColumns(const Outcome& o) {
  const auto symbols = o.symbols();
  const auto stacked = [symbols](std::size_t first, const auto& textAt) {
    std::string text = textAt(first);
    for (std::size_t place = first + symbolsInALine; place < symbols.size(); place += symbolsInALine)
      text += "\n" + textAt(place);
    return text;
  };
  const char* first = o.byInstance() ? "Instance" : o.ofBenchmarks() ? "Benchmark" : "Standards";
  std::vector<ListColumn<TallyRow>> columns{{first, 18, Align::Left, &TallyRow::label}};
  for (std::size_t n = 0; n < std::min(symbols.size(), symbolsInALine); ++n) {
    const auto counts = [=](const TallyRow& row) {
      return stacked(n, [&t = row.tally](std::size_t place) {
        return t.counts[place] ? Fmt("%d/%d=", t.counts[place], t.total) : ".";
      });
    };
    const auto percentages = [=](const TallyRow& row) {
      return stacked(n,
                     [&t = row.tally](std::size_t place) { return t.counts[place] ? percentOf(t, place) + "%" : ""; });
    };
    std::string title = stacked(n, [&](std::size_t place) { return symbols[place].key.symbol.str(); });
    if (n > (symbols.size() - 1) % symbolsInALine) title += "\n ";  // titles are on the lowest line
    columns.push_back({title, 10, Align::Right, counts, "Results"});
    columns.push_back({"", 5, Align::Right, percentages, "Results"});
  }
  return columns;
}

void addTallies(TableReport<TallyRow>& report, const Outcome& o) {
  if (o.query.composite) {
    report.add({"Composite", o.counts.composite});
    report.gap();
  }
  const auto id = o.byInstance() ? &SBKey::instance : SBKind_Id(o.query.item);
  for (const auto group : Groups_Of(o.counts.tallies, [&](const Tally& tally) { return tally.key.*id; })) {
    const Tally& first = group.front();
    report.heading({{.text = o.byInstance() ? o.instanceText(first) : o.itemText(first), .chars = lineChars}});
    for (const Tally& tally : group)
      report.add({"   " + (o.byInstance() ? o.itemText(tally) : o.instanceText(tally)), tally});
    report.gap(0.5);
  }
  report.heading("");
  report.gap();
}

Report legendOf(const Outcome& o, const ReportDescription& description) {
  constexpr const char *symbolGroup = "Result Definitions", *filterGroup = "Demographic Filter Settings";
  constexpr const char* labels[filterLines] = {
      "Gender:", "Ethnicity:", "Migrant Status:", "Special Ed Status:", "Lunch Status:", "ELL Status:"};
  std::vector<TableText::Column> columns{{"ID", 6, Align::Left, symbolGroup},
                                         {"Result", 22, Align::Left, symbolGroup},
                                         {"Cutoff", 6, Align::Right, symbolGroup}};
  if (o.filter.active) {
    columns.push_back({"", 8, Align::Left});
    columns.push_back({"", 18, Align::Right, filterGroup});
    columns.push_back({"", 26, Align::Left, filterGroup});
  }
  Report legend(description, columns);
  const auto symbols = o.symbols();
  const auto settings = DemographicFilter_Texts(o.filter);
  legend.together([&] {
    for (std::size_t n = 0; n < std::max(symbols.size(), o.filter.active ? filterLines : 0); ++n) {
      std::vector<ReportCell> cells(3);
      if (n < symbols.size())
        cells = {{symbols[n].key.symbol.str()}, {symbols[n].text.str()}, {std::to_string(symbols[n].cutoff)}};
      if (o.filter.active && n < filterLines) cells.insert(cells.end(), {{}, {labels[n]}, {settings[n]}});
      legend.addCells(std::move(cells));
    }
  });
  legend.gap();
  return legend;
}

Report studentListOf(const Outcome& o, ReportDescription description) {
  const std::string name = Fmt("%ss Query - Student List", o.noun());
  description.none = name + ": nobody has a result that counts.";
  Report list(description, {{"Student", 32, Align::Left, name},
                            {"Grade", 6, Align::Right, name},
                            {"ResultID", 10, Align::Right, name},
                            {"Percent", 10, Align::Right, name},
                            {"Date", 12, Align::Right, name}});
  for (std::size_t n = 0; const auto& [recordNumber, result] : o.counts.studentList) {
    const StudentSummaryRecord& student = MemoryList[recordNumber];
    list.addCells({{FormatStudentName_LastFirst(student), student.IsMember ? Plain : Italic},
                   {std::to_string(student.Grade)},
                   {SBResult_Symbol(o.definitions, result), result.calculated ? Plain : Bold},
                   {SBResult_Percent(result)},
                   {Date_ToText(result.date, true)}});
    if (++n % resultsBetweenRules == 0) list.rule();
  }
  return list;
}

// The text file

using Line = std::vector<std::string>;

void writeFigures(FileWriter& file, const Outcome& o, const Line& before, const Tally& tally) {
  for (std::size_t place = 0; place < tally.counts.size(); ++place) {
    Line line = before;
    line.insert(line.end(), {o.symbols()[place].key.symbol.str(), num(tally.counts[place]), num(tally.total),
                             percentOf(tally, place)});
    file.add(line);
  }
}

void writeSettingsAndComposite(FileWriter& file, const Outcome& o) {
  constexpr const char* labels[filterLines] = {
      "Gender:", "Ethnicity:", "Migrant:", "Special Education:", "Lunch Status:", "ELL Status:"};
  file.add({"Subject Area:", o.title(SBKind::SubjectArea)});
  if (o.ofBenchmarks()) {
    file.add({"Standard:", o.title(SBKind::Standard)});
    file.add({"Benchmark Group:", o.title(SBKind::BenchmarkGroup)});
  }
  if (o.filter.active) {
    file.add({"Demographic Filter Settings:"});
    for (std::size_t n = 0; const char* setting : DemographicFilter_Texts(o.filter))
      file.add(Line{std::string(labels[n++]), setting});
  }
  file.add({o.resultsText()});
  file.add({"Cutoff Date:", o.cutoffText()});
  file.add({o.inactiveText()});
  file.add({""});
  file.add({"Composite"});
  file.add({"Result", "Number", "Total", "Percent"});
  writeFigures(file, o, {}, o.counts.composite);
}

void writeTallies(FileWriter& file, const Outcome& o) {
  const auto ordered = [&](const std::string& item, const std::string& number, const std::string& type) {
    return o.byInstance() ? Line{number, type, item} : Line{item, number, type};
  };
  Line titles = ordered(o.noun(), "Instance_ID", "Instance_Type");
  titles.insert(titles.end(), {"Result", "Number", "Total", "Percent"});
  file.add({""});
  file.add(titles);
  for (const Tally& tally : o.counts.tallies) {
    const SBId& id = tally.key.instance;
    const char* type = id.view().starts_with('C') ? "Course" : "Grade";
    writeFigures(file, o, ordered(o.itemText(tally), num(SBInstance::of(id).number), type), tally);
  }
}

void writeStudentList(FileWriter& file, const Outcome& o) {
  file.add({"Student_Name", "Grade_Level", "Active_Status", "Result", "Calculated", "Percent", "Date"});
  for (const auto& [recordNumber, result] : o.counts.studentList) {
    const StudentSummaryRecord& student = MemoryList[recordNumber];
    file.add({FormatStudentName_LastFirst(student), num(student.Grade), student.IsMember ? "A" : "I",
              SBResult_Symbol(o.definitions, result), result.calculated ? "Y" : "N", SBResult_Percent(result),
              Date_ToText(result.date, true)});
  }
}

void writeTextFile(const Outcome& o) {
  const std::optional<fs::path> path = AskOutputFile(Fmt("%s_Query.txt", o.noun()), "Save Text file as:");
  if (!path) return;
  FileWriter file(Join::Tab, "\r");
  if (o.query.composite) writeSettingsAndComposite(file, o);
  writeTallies(file, o);
  if (o.query.studentList) writeStudentList(file, o);
  file.save(*path, IoErrorCreatingTextFile);
}

std::optional<QueryCounts> count(const SBDefinitions& definitions, const Query& query,
                                 const DemographicFilter& filter) {
  const OneMoment together;
  if (!MemList_Follow()) return {};
  const auto run = filter.active ? StudentRun::load(Rows::General | Rows::Contacts | Rows::Lunch) : std::nullopt;
  if (filter.active && !run) {
    WarningBox("An error occurred reading student data.  Unable to finish the requested query.");
    return {};
  }
  std::vector<int> students;
  for (int n = 1; n < std::ssize(MemoryList); ++n)
    if (MemoryList[n].IsInUse && (MemoryList[n].IsMember || query.inactive) &&
        (!run || DemographicFilter_StudentPasses(run->at(n), filter)))
      students.push_back(n);
  return CountQueryResults(definitions, query, students);
}
}  // namespace

void PreviewQuery(const SBDefinitions& definitions, const Query& query, const DemographicFilter& filter) {
  const std::optional<QueryCounts> counts = count(definitions, query, filter);
  if (!counts) return;
  const Outcome outcome{definitions, query, filter, *counts};
  const ReportDescription description{.name = Fmt("%s Query", outcome.noun()),
                                      .titles = titlesOf(outcome),
                                      .textFile = [&] { writeTextFile(outcome); }};
  TableReport<TallyRow> report(tallyColumns(outcome), description);
  addTallies(report, outcome);
  report.append(legendOf(outcome, description));
  if (query.studentList) report.append(studentListOf(outcome, description));
  report.preview();
}

}  // namespace standards
