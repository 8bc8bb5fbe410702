#include "state/minnesota/graduation/test_reports/mca_report.h"

#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "state/minnesota/graduation/grade_range_dialog.h"
#include "state/minnesota/graduation/test_reports/tested_students.h"

namespace graduation {
namespace {
using Line = const TestLine&;
constexpr const char* name = "MCA General Report";

constexpr int allGrades = 2;  // numbered so that each of the other choices equals its grade
const std::vector<std::string> McaGradeChoices{"All Grades", "3rd Grade",  "4th Grade", "5th Grade",
                                               "6th Grade",  "7th Grade",  "8th Grade", "9th Grade",
                                               "10th Grade", "11th Grade", "12th Grade"};
constexpr int allSubjects = 0;
const std::vector<std::string> McaAreaChoices{"All Subjects", "Reading", "Writing", "Mathematics", "Science"};

struct McaReportOptions : GradeRange {
  int gradeTested = allGrades, area = allSubjects;

  bool includes(const StandardsBasicRow& test) const {  // an area's letter is the first of its name
    return (gradeTested == allGrades || test.GradeLevel == gradeTested) &&
           (area == allSubjects || test.BasicTest == McaAreaChoices[area].front());
  }
  bool operator==(const McaReportOptions&) const = default;
};

std::vector<ListColumn<TestLine>> mcaColumns() {
  return {{"Name", 24, Align::Left, NameOf},
          {"Grade", 5, Align::Right, [](Line line) { return Fmt("%2d", line.test.GradeLevel); }},
          {"Area", 4, Align::Left, LetterOf},
          {"Test Name", 12, Align::Left, TestNameOf},
          {"Test Date", 10, Align::Left, DateOf},
          {"Score", 5, Align::Right, [](Line line) { return num(line.test.TestScore); }},
          {"%ile", 4, Align::Right, [](Line line) { return num(line.test.BasicResult); }},
          {"Level", 5, Align::Left, [](Line line) { return McaLevelToText(line.test.ProfLevel); }},
          {"Comment", 20, Align::Left, CommentOf}};
}

void writeFile(const std::vector<TestLine>& lines) {  // with all tested grades and areas
  auto columns = mcaColumns();
  columns.insert(columns.begin(),
                 {.title = "StuID", .text = [](Line line) { return Fmt("%-9d", line.student->StudentID); }});
  WriteTextFile(columns, lines, name, "\r", IoErrorCreatingTextFile);
}

void RunMcaGeneralReport(const McaReportOptions& options) {
  const std::optional<GradResults> results = LoadResultsToShow();
  if (!results) return;
  std::vector<TestLine> lines;
  for (const StudentSummaryRecord* student : ReportedStudentsIn(options))
    for (const StandardsBasicRow& test : results->of(student->StuRefNum, McaRecord))
      lines.push_back({student, 0, test});
  const ReportLine choices{{Fmt("For Grades %d to %d", options.fromGrade, options.toGrade), 14},
                           {"Grade tests given: " + McaGradeChoices[options.gradeTested - allGrades], 0, Align::Center},
                           {"Test Area: " + McaAreaChoices[options.area], 92, Align::Right}};
  TableReport<TestLine> report(mcaColumns(), {.name = name,
                                              .titles = {{"MCA Results General Report", 0, Align::Center}, choices},
                                              .none = "No student in these grades has such a result.",
                                              .textFile = [&] { writeFile(lines); }});
  for (Line line : lines)
    if (options.includes(line.test)) report.add(line);
  report.preview();
}

bool McaGeneralReportDialog(McaReportOptions& options) {
  const DlgScope dialog(273);
  return AskForGrades(dialog, options, AnyGrade,
                      {Field_Choice(2701, &McaReportOptions::gradeTested, McaGradeChoices, allGrades),
                       Field_Choice(2702, &McaReportOptions::area, McaAreaChoices, allSubjects)});
}
}  // namespace
}  // namespace graduation

void McaGeneralReport() {
  graduation::McaReportOptions options;
  if (graduation::McaGeneralReportDialog(options)) graduation::RunMcaGeneralReport(options);
}
