#include "state/minnesota/graduation/test_reports/tested_students.h"

#include "session/rights.h"
#include "students/student_values.h"

namespace graduation {
std::optional<GradResults> LoadResultsToShow() {
  if (!MayRead(Right::StateReporting) || !MemList_Follow() || !LoadGradStandardsInfo()) return {};
  return GradResults::load();
}

std::vector<TestLine> BasicLinesOf(Student student, int year, std::span<const StandardsBasicRow> tests) {
  std::vector<TestLine> lines;
  for (const StandardsBasicRow& test : tests)
    if (test.BasicTest != 'W' || !SkipWrittenCompositionTest(year, student.Grade))
      lines.push_back({&student, year, test});
  return lines;
}

Students ReportedStudentsIn(GradeRange grades) {
  return StudentsWhere([&](Student student) { return IsReported(student) && grades.holds(student); });
}

std::string NameOf(const TestLine& line) { return FormatStudentName_Full(*line.student); }
std::string YearOf(const TestLine& line) { return line.year ? Fmt("%04d", line.year) : "    "; }
std::string LetterOf(const TestLine& line) { return {line.test.BasicTest ? line.test.BasicTest : ' '}; }
std::string TestNameOf(const TestLine& line) { return line.test.TestName.str(); }
std::string DateOf(const TestLine& line) { return Date_ToText(line.test.TestDate, true); }
std::string CommentOf(const TestLine& line) { return line.test.Comment.str(); }
}  // namespace graduation
