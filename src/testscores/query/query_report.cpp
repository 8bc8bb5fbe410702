#include "testscores/query/query_report.h"

#include "platform/alerts.h"
#include "reports/table_report.h"
#include "session/codes/test_codes.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"

namespace testscores {
namespace {
using Tally = GenderTally;
constexpr int rowsBetweenRules = 3;

std::vector<ReportLine> titlesOf(const ScoresQuery& query, const DemographicFilter& filter) {
  constexpr int datesAt = 28;
  std::string test;
  GetTestNameOfCode(query.test, test);
  const std::string scores = query.rule == ScoresQuery::AtLeast ? Fmt("Scores: At least %d", query.atLeast)
                                                                : Fmt("Scores: From %d to %d", query.from, query.to);
  return {{{"Test: " + test}, {filter.active ? "Demographic Filter Used" : "", 0, Align::Right}},
          ReportLine(filter.active ? "Settings Listed Below" : "", 0, Align::Right),
          {{Fmt("Grade Range: %d to %d", query.startGrade, query.endGrade)},
           {"Date Span: " + Date_ToText(query.startDate) + " to " + Date_ToText(query.endDate), datesAt},
           {scores, 0, Align::Right}}};
}

std::vector<ReportCell> cellsOf(std::string label, const Tally::Row& row, Face face) {
  const Tally::Counts combined{row.females.met + row.males.met, row.females.evaluated + row.males.evaluated};
  std::vector<ReportCell> cells{{std::move(label), face}};
  for (const auto [met, taken] : {row.females, row.males, combined}) {
    cells.push_back({Fmt("%d  /  %d", met, taken), face});
    cells.push_back({Fmt("%.02f", taken ? met * 100. / taken : 0), face});
  }
  return cells;
}

Report summaryOf(const ScoresQuery& query, const Tally& tally, const ReportDescription& description) {
  std::vector<TableText::Column> columns{{"Grade", 8, Align::Left}};
  for (const char* group : {"Females", "Males", "Combined"}) {
    columns.push_back({"#  /  Total", 18, Align::Right, group});
    columns.push_back({"%", 10, Align::Right, group});
  }
  Report summary(description, columns);
  for (int grade = query.startGrade; grade <= query.endGrade; ++grade)
    summary.addCells(cellsOf(std::to_string(grade), tally.grades.at(grade), Plain));
  summary.rule(ReportRule::Black);
  summary.addCells(cellsOf("Total", tally.total, Bold));
  summary.gap();
  return summary;
}

void addFilterSettings(Report& report, const DemographicFilter& filter) {
  constexpr int labelsEnd = 20, valuesAt = 22;
  constexpr const char* labels[] = {
      "Gender:", "Ethnicity:", "Migrant Status:", "Special Ed Status:", "Lunch Status:", "ELL Status:"};
  report.line(ReportLine("Demographic Filter Settings", 0, Align::Left, Bold));
  for (std::size_t n = 0; const char* setting : DemographicFilter_Texts(filter))
    report.line({{labels[n++], labelsEnd, Align::Right}, {setting, valuesAt}});
  report.gap();
}

struct ListRow : RunStudent {
  const TestScoreRec& score;
};

Report studentListOf(const QueryCounts& counts, const StudentRun& run, const ReportDescription& description) {
  using Row = const ListRow&;
  std::vector<ListColumn<ListRow>> columns{
      {"Student", 32, Align::Left, [](Row row) { return FormatStudentName_LastFirstM(*row.summary); }},
      {"Grade", 6, Align::Right, [](Row row) { return GradeCodeText(row.summary->Grade); }},
      {"Sex", 5, Align::Right, [](Row row) { return Fmt("%c", row.summary->Gender ? row.summary->Gender : ' '); }},
      {"Ethn", 5, Align::Right, [](Row row) { return std::to_string(row.summary->Race); }},
      {"Migr", 5, Align::Right, [](Row row) { return yOrN(row.contacts->Migrant); }},
      {"SpEd", 5, Align::Right, [](Row row) { return yOrN(row.general->IsSpecialEducation); }}};
  if (MayRead(Right::Sensitive))
    columns.push_back({"Lunch", 6, Align::Right,
                       [](Row row) { return std::string(1, row.lunch->LunchStatus ? row.lunch->LunchStatus : 'P'); }});
  columns.insert(columns.end(),
                 {{"ELL", 5, Align::Right, [](Row row) { return yOrN(row.summary->LepPart != 0); }},
                  {"Score", 8, Align::Right, [](Row row) { return row.score.Score.str(); }},
                  {"Date", 12, Align::Right, [](Row row) { return Date_ToText(row.score.Date, true); }}});
  for (ListColumn<ListRow>& column : columns) column.group = "Test Scores Query - Student List";
  TableReport<ListRow> list(columns, description);
  for (int rows = 0; const QueryCounts::Student& student : counts.students)
    for (const TestScoreRec& score : student.scores) {
      list.add(ListRow{run.at(student.recordNumber), score});
      if (++rows % rowsBetweenRules == 0) list.rule();
    }
  return list;
}

std::optional<StudentRun> load(std::vector<TestScoreRec>& scores) {
  const OneMoment together;
  if (!MemList_Follow()) return {};
  SqlErrorList errors;
  if (SqlSucceeded(SqlFetchAll_TestScores(errors, scores)))
    return StudentRun::load(Rows::General | Rows::Contacts | Rows::Lunch);
  DisplaySqlError("An error occurred reading a Test Scores record.", errors);
  return {};
}
}  // namespace

void PreviewScoresQuery(const ScoresQuery& query, const DemographicFilter& filter) {
  std::vector<TestScoreRec> scores;
  const std::optional<StudentRun> run = load(scores);
  if (!run) return;
  std::vector<int> students;
  for (const RunStudent& student : run->students(Who::Building))
    if (MemList_IsValidIndex(student.slot) && (!filter.active || DemographicFilter_StudentPasses(student, filter)))
      students.push_back(student.slot);
  const QueryCounts counts = CountScores(query, scores, std::move(students));

  const ReportDescription description{.name = "Test Scores Query", .titles = titlesOf(query, filter)};
  Report report = query.includeSummary ? summaryOf(query, counts.tally, description) : Report(description);
  if (filter.active) addFilterSettings(report, filter);
  if (query.test.empty())
    report.line("No test is marked On Screen in Test Scores Selections.");
  else if (!query.includeSummary && !query.includeStudentList)
    report.line("Tick Include Summary or Include Student List to see the scores.");
  else if (query.includeStudentList && counts.students.empty())
    report.line("No student has such a score.");
  else if (query.includeStudentList)
    report.append(studentListOf(counts, *run, description));
  report.preview();
}

}  // namespace testscores
