// NWEA's MAP tests: the Data Text File, with tabs and fixed fields, or the Comprehensive Data File, with commas and
// headings but no student names.
#include <map>

#include "testscores/import/layouts/nwea_names.h"
#include "testscores/import/result_layout.h"

namespace testscores {
namespace {
using Line = ResultLine;
enum Group { Scores, GoalScores, GoalAdjectives, GoalNames };  // Scores: by NWEAScoreKind
constexpr int nameWidth = 120, mostGoals = 8;

void noteUnknown(Line& line, const char* kind, std::string_view goal = {}) {
  line.unknownNames.push_back(Fmt("Unknown NWEA %s: %s; %s", kind, line.testName.c_str(), std::string(goal).c_str()));
}

void addGoals(Line& line, const NWEATest& test) {
  for (int n = 0; n < GetNWEAGoalCount(test); ++n) {
    if (line.value(GoalScores, n).empty()) continue;
    if (const int code = LookupNWEAGoalCode(test, line.value(GoalNames, n)))
      line.addScore(std::to_string(code), line.value(GoalScores, n),
                    std::string(line.value(GoalAdjectives, n)) + " " + test.version);
    else
      noteUnknown(line, "Goal", line.value(GoalNames, n));
  }
}

Seconds1904 dateOf(std::string text) {
  std::ranges::replace(text, '-', '/');
  const std::vector<std::string> parts = Str_Split(text, '/');
  if (parts.size() < 3) return 0;
  return DateOf(Date_FullYear(Num_FromText(parts[2])), Num_FromText(parts[0]), Num_FromText(parts[1]));
}

void takeScores(Line& line, const ImportOptions& options) {
  line.date = dateOf(line.dateText);
  if (const int rit = Num_FromText(line.value(Scores, RitScore)); rit < 100 || rit > 400) {
    line.problems.push_back({LineProblem::RitOutOfRange, "RIT score is not in the normal range of 100 - 400."});
    line.values[Scores][RitScore].clear();
  }
  for (const NWEAScoreKind kind : {RitScore, Goals, Percentile, Lexile}) {
    if (!options[kind]) continue;
    const std::optional<NWEATest> test = LookupNWEATestCode(line.testName, kind == Goals ? RitScore : kind);
    if (!test)
      noteUnknown(line, "Test");
    else if (kind == Goals)
      addGoals(line, *test);
    else if (test->code)
      line.addScore(std::to_string(test->code), line.value(Scores, kind), test->version);
  }
}

void interpretTextFile(Line& line, const ImportOptions& options) {
  const std::size_t year = line.year.find('2');  // "Spring 2009"
  if (year == line.year.npos)
    line.refusesFile = "Cannot locate year of NWEA testing file.  No data will be imported.";
  else if (Num_FromText(line.year.substr(year)) < 2004)
    line.refusesFile =
        "NWEA test results file must be from 2004 or later in order to use with this importer.  No data will be "
        "imported.";

  const std::string name = line.lastName;  // "Smith, Mary Ann"
  const std::size_t comma = std::min(name.find(','), name.size());
  const std::size_t first = std::min(name.find_first_not_of(", ", comma), name.size());
  line.lastName = Str_TrimTrailing(name.substr(0, comma)).substr(0, 20);
  line.firstName = name.substr(first, name.find_first_of(", ", first) - first).substr(0, 20);
  takeScores(line, options);
}

// The name that the test has in a Data Text File.
std::string composedTestName(const Line& line) {
  static constexpr struct {
    const char *discipline, *subject;
    std::size_t dropped;  // characters to drop from the file's test name
  } subjects[] = {{"Mathematics", "Math", 10}, {"Reading", "Reading", 13}, {"Language", "Language", 12}};
  if (Str_CompareNoCase(line.testName, "MAP:", 4) == 0) return line.testName;
  for (const auto& [discipline, subject, dropped] : subjects)
    if (line.subject == discipline)
      return subject + (" " + line.testType + " ") + line.testName.substr(std::min(dropped, line.testName.size()));
  return {};
}

void interpretComprehensive(Line& line, const ImportOptions& options) {
  line.testName = composedTestName(line).substr(0, nameWidth);
  line.listedAs = "Student ID: " + line.studentId;
  takeScores(line, options);
}

ResultLayout textFileLayout(const ImportOptions& options) {
  return {.delimiter = '\t',
          .hasHeadings = true,
          .length = 38,
          .cells = {{&Line::studentId, 1, 14},
                    {&Line::lastName, 2, nameWidth},
                    {&Line::grade, 5, 2},
                    {&Line::year, 6, nameWidth},
                    {&Line::testName, 8, nameWidth},
                    {&Line::dateText, 13, nameWidth}},
          .runs = {{Scores, RitScore, 1, 10, 3, 1},
                   {Scores, Percentile, 1, 12, 2, 1},
                   {Scores, Lexile, 1, 15, 4, 1},
                   {GoalScores, 0, 7, 16, 3, 3},
                   {GoalAdjectives, 0, 7, 17, 3, 3},
                   {GoalNames, 0, 7, 18, nameWidth, 3}},
          .interpret = [&](Line& line) { interpretTextFile(line, options); }};
}

constexpr const char* ignoredHeadings[] = {"SchoolName",
                                           "MeasurementScale",
                                           "GrowthMeasureYN",
                                           "TestID",
                                           "TestDurationMinutes",
                                           "TestDurationInMinutes",
                                           "TestStandardError",
                                           "TypicalFallToFallGrowth",
                                           "TypicalSpringToSpringGrowth",
                                           "TypicalFallToSpringGrowth",
                                           "TypicalFallToWinterGrowth",
                                           "RITtoReadingScore",
                                           "RITtoReadingMin",
                                           "RITtoReadingMax",
                                           "TestStartTime",
                                           "PercentCorrect",
                                           "ProjectedProficiency"};

std::optional<ResultLayout> comprehensiveLayout(const std::vector<std::string>& headings, const ImportOptions& options,
                                                ResultFile& file) {
  std::map<std::string, int> unknown;  // the last field of each heading; fieldOf() removes the known ones
  for (int field = 1; const std::string& heading : headings) unknown[heading] = field++;
  const auto fieldOf = [&](const std::string& heading) {
    const auto found = unknown.extract(heading);
    return found ? found.mapped() : 0;
  };
  ResultLayout layout{.delimiter = ',',
                      .hasHeadings = true,
                      .length = static_cast<int>(headings.size()),
                      .otherLengths = ResultLayout::None,
                      .cells = {{&Line::year, fieldOf("TermName"), nameWidth},
                                {&Line::studentId, fieldOf("StudentID"), 14},
                                {&Line::subject, fieldOf("Discipline"), nameWidth},
                                {&Line::testType, fieldOf("TestType"), nameWidth},
                                {&Line::testName, fieldOf("TestName"), nameWidth},
                                {&Line::dateText, fieldOf("TestStartDate"), nameWidth}},
                      .runs = {{Scores, RitScore, 1, fieldOf("TestRITScore"), 3, 1},
                               {Scores, Percentile, 1, fieldOf("TestPercentile"), 2, 1}},
                      .interpret = [&](Line& line) { interpretComprehensive(line, options); }};
  if (std::ranges::count(layout.cells, 0, &Cell::at) + std::ranges::count(layout.runs, 0, &ValueRun::at) > 0) {
    file.refusal = {NoHeadingsText};
    return {};
  }
  for (int n = 0; n < mostGoals; ++n) {
    const std::string goal = Fmt("Goal%d", n + 1);
    layout.runs.push_back({GoalScores, n, 1, fieldOf(goal + "RitScore"), 10, 1});
    layout.runs.push_back({GoalAdjectives, n, 1, fieldOf(goal + "Adjective"), 10, 1});
    layout.runs.push_back({GoalNames, n, 1, fieldOf(goal + "Name"), nameWidth, 1});
    for (const char* ignored : {"StdErr", "Range"}) unknown.erase(goal + ignored);
  }
  std::erase_if(layout.runs, [](const ValueRun& run) { return run.at == 0; });
  for (const char* heading : ignoredHeadings) unknown.erase(heading);
  std::ranges::copy_if(headings, std::back_inserter(file.unknownFieldNames),
                       [&](const std::string& heading) { return unknown.contains(heading); });
  return layout;
}
}  // namespace

std::optional<ResultLayout> NweaLayout(const std::string& text, const TestImportContext& context, ResultFile& file) {
  if (TabOrComma(text) == '\t') return textFileLayout(context.options);
  return comprehensiveLayout(FirstLineOf(text, ','), context.options, file);
}
}  // namespace testscores
