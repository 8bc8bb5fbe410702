#include "state/minnesota/graduation/test_reports/summary_report.h"

#include <map>

#include "reports/table_report.h"
#include "state/minnesota/graduation/grade_range_dialog.h"
#include "state/minnesota/graduation/test_reports/tested_students.h"

namespace graduation {
namespace {
using namespace BasicResult;
constexpr const char* title = "Basic Standards Summary Report";
constexpr int withoutYear = 100'000, notReported = 200'000;  // groups that come after the years

struct SubjectCounts {
  char subject;
  const char* name;
  std::array<int, Count> students{};  // by result
};
struct SummaryGroup {
  int students = 0;
  SubjectCounts subjects[3] = {{'R', "Reading"}, {'M', "Math"}, {'W', "Writ. Comp."}};
};

int worthOf(int result) {
  if (BasicResult_IsPass(result)) return 5;
  if (result == EX) return 4;
  if (BasicResult_IsFail(result)) return result == NP ? 2 : 3;
  return result == NT ? 1 : 0;
}

int countedResult(std::span<const StandardsBasicRow> byDate, char subject) {  // the best; of equal ones, the latest
  int best = Missing;
  for (const StandardsBasicRow& test : byDate)
    if (test.BasicTest == subject && worthOf(test.BasicResult) >= std::max(worthOf(best), 1)) best = test.BasicResult;
  return best;
}

std::map<int, SummaryGroup> TallyBasicStandardsSummary(GradeRange grades, const GradResults& results) {
  std::map<int, SummaryGroup> groups;
  for (const StudentSummaryRecord* student : StudentsWhere([&](Student each) { return grades.holds(each); })) {
    const int year = results.year(student->StuRefNum);
    SummaryGroup& group = groups[!IsReported(*student) ? notReported : year == 0 ? withoutYear : year];
    ++group.students;
    for (SubjectCounts& counts : group.subjects)
      ++counts.students[countedResult(results.of(student->StuRefNum, BstRecord), counts.subject)];
  }
  return groups;
}

std::string passRateOf(const SubjectCounts& counts) {
  int passed = 0, failed = 0;
  for (int result = 0; result < Count; ++result) {
    if (BasicResult_IsPass(result)) passed += counts.students[result];
    if (BasicResult_IsFail(result)) failed += counts.students[result];
  }
  return passed + failed ? Fmt("%.1f", 100.0 * passed / (passed + failed)) : "";
}

std::vector<ListColumn<SubjectCounts>> summaryColumns() {
  std::vector<ListColumn<SubjectCounts>> columns{
      {"", 22, Align::Left, [](const SubjectCounts& counts) { return std::string("    ") + counts.name; }}};
  for (const int result : {PS, PT, PI, PL, XS, XT, XI, NP, EX, Missing, NT}) {
    if (result == XS) columns.push_back({"% Pass", 8, Align::Right, passRateOf});
    columns.push_back({result == Missing ? "--" : BstResultToText(result), 5, Align::Right,
                       [=](const SubjectCounts& counts) { return std::to_string(counts.students[result]); }});
  }
  columns.push_back({"Total", 6, Align::Right, [](const SubjectCounts&) { return ""; }});
  return columns;
}

std::string labelOf(int group) {
  if (group == notReported) return "Not in MARSS Reporting:";
  return group == withoutYear ? "No Grad Year:" : Fmt("Grad Year %d:", group);
}

void RunBasicStandardsSummaryReport(GradeRange grades) {
  const std::optional<GradResults> results = LoadResultsToShow();
  if (!results) return;
  const auto columns = summaryColumns();
  TableReport<SubjectCounts> report(
      columns, {.name = title,
                .titles = {Fmt("%s for Grades %d to %d.", title, grades.fromGrade, grades.toGrade)},
                .none = "No students found in the selected grade range."});
  for (const auto& [year, group] : TallyBasicStandardsSummary(grades, *results)) {
    report.together([&] {
      report.addCells(
          {{labelOf(year), Bold, static_cast<int>(columns.size()) - 1}, {std::to_string(group.students), Bold}});
      for (const SubjectCounts& counts : group.subjects)
        if (counts.subject != 'W' || !SkipWrittenCompositionTest(year, LastGrade)) report.add(counts);
    });
    report.gap(2);
  }
  report.preview();
}

bool BasicStandardsSummaryDialog(GradeRange& grades) {
  const DlgScope dialog(203);
  return AskForGrades(dialog, grades, LastGrade);
}
}  // namespace
}  // namespace graduation

void BasicStandardsSummaryReport() {
  GradeRange grades{9, 9};
  if (graduation::BasicStandardsSummaryDialog(grades)) graduation::RunBasicStandardsSummaryReport(grades);
}
