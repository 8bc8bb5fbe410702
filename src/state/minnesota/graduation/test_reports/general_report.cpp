#include "state/minnesota/graduation/test_reports/general_report.h"

#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "state/minnesota/graduation/grade_range_dialog.h"
#include "state/minnesota/graduation/test_reports/tested_students.h"

namespace graduation {
namespace {
using namespace BasicResult;
using Line = const TestLine&;

struct ResultsChoice {
  const char* name;
  std::vector<int> results;  // empty: all
};
const ResultsChoice choices[] = {{"All", {}},
                                 {"Passes (PS/PT/PI/PL)", {PS, PT, PI}},
                                 {"Fails (XS/XT/XI)", {XS, XT, XI}},
                                 {"Not Yet Taken (NT/EX)", {EX, NT}},
                                 {"Missing (--)", {Missing}}};

struct BasicStandardsGeneralOptions : GradeRange {
  int choice = 1;
  bool operator==(const BasicStandardsGeneralOptions&) const = default;
};

std::vector<StandardsBasicRow> withMissingTests(std::span<const StandardsBasicRow> stored) {
  std::vector<StandardsBasicRow> tests(stored.begin(), stored.end());
  for (const char subject : {'R', 'M', 'W'})
    if (std::ranges::count(stored, subject, &StandardsBasicRow::BasicTest) == 0)
      tests.push_back({.BasicTest = subject, .BasicResult = Missing});
  std::ranges::stable_sort(tests, BstGradRowOrder);
  return tests;
}

bool isMissing(Line line) { return line.test.BasicResult == Missing; }
std::string gradeOf(Line line) { return Fmt("%2d", line.student->Grade); }
std::string scoreOf(Line line) { return FormatScoreTenths(isMissing(line) ? 0 : line.test.TestScore); }
std::string resultOf(Line line) { return isMissing(line) ? "--" : BstResultToText(line.test.BasicResult); }

void writeFile(const std::vector<TestLine>& lines) {
  const std::vector<ListColumn<TestLine>> columns{
      {.title = "Name", .text = NameOf},          {.title = "Grade", .text = gradeOf},
      {.title = "Grad Year", .text = YearOf},     {.title = "Standard", .text = LetterOf},
      {.title = "Test Name", .text = TestNameOf}, {.title = "Test Date", .text = DateOf},
      {.title = "Test Score", .text = scoreOf},   {.title = "Result", .text = resultOf},
      {.title = "Comment", .text = CommentOf}};
  WriteTextFile(columns, lines, "Basic Standards General", "\r", IoErrorCreatingTextFile);
}

void RunBasicStandardsGeneralReport(GradeRange grades, const ResultsChoice& choice) {
  const std::optional<GradResults> results = LoadResultsToShow();
  if (!results) return;
  std::vector<TestLine> lines;
  for (const StudentSummaryRecord* student : ReportedStudentsIn(grades)) {
    const std::uint32_t stuRefNum = student->StuRefNum;
    for (Line line :
         BasicLinesOf(*student, results->year(stuRefNum), withMissingTests(results->of(stuRefNum, BstRecord))))
      if (choice.results.empty() || std::ranges::count(choice.results, line.test.BasicResult)) lines.push_back(line);
  }
  TableReport<TestLine> report(
      {{"Name", 24, Align::Left, NameOf},
       {"Grade", 5, Align::Right, gradeOf},
       {"Grad Yr", 6, Align::Left, YearOf},
       {"Std", 3, Align::Left, LetterOf},
       {"Test Name", 12, Align::Left, TestNameOf},
       {"Test Date", 10, Align::Left, DateOf},
       {"Score", 5, Align::Right, [](Line line) { return isMissing(line) ? "" : scoreOf(line); }},
       {"Result", 6, Align::Left, resultOf},
       {"Comment", 16, Align::Left, CommentOf, {}, LongText::Wrap}},
      {.name = "Basic Standards General Report",
       .titles = {Fmt("Basic Standards General Report for Grades %d to %d.", grades.fromGrade, grades.toGrade),
                  Fmt("Results Included :  %s", choice.name)},
       .none = "No student in these grades has such a result.",
       .textFile = [&] { writeFile(lines); }});
  report.add(lines);
  report.preview();
}

bool BasicStandardsGeneralDialog(BasicStandardsGeneralOptions& options) {
  const DlgScope dialog(261);
  return AskForGrades(dialog, options, LastGrade,
                      {Field_Radio(2401, std::size(choices), &BasicStandardsGeneralOptions::choice)});
}
}  // namespace
}  // namespace graduation

void BasicStandardsGeneralReport() {
  using namespace graduation;
  BasicStandardsGeneralOptions options{{9, 9}};
  if (BasicStandardsGeneralDialog(options)) RunBasicStandardsGeneralReport(options, choices[options.choice - 1]);
}
