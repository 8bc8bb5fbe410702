#pragma once
// What the reports and files of test results share.
#include "state/minnesota/graduation/reported_students.h"
#include "students/records/grad_standards.h"

namespace graduation {
std::optional<GradResults> LoadResultsToShow();  // none: the user may not see them, or knows why not

struct TestLine {
  const StudentSummaryRecord* student;
  int year;  // of graduation
  StandardsBasicRow test{};
};
// The student's BST and GRAD results, without Written Composition where that does not count.
std::vector<TestLine> BasicLinesOf(Student, int year, std::span<const StandardsBasicRow>);

Students ReportedStudentsIn(GradeRange);  // by name

// Columns.
std::string NameOf(const TestLine&), YearOf(const TestLine&), LetterOf(const TestLine&), TestNameOf(const TestLine&),
    DateOf(const TestLine&), CommentOf(const TestLine&);
}  // namespace graduation
