#include "grades/reports/given_grades.h"

#include <algorithm>

#include "grades/vocabulary/grade_columns.h"
#include "session/course_table.h"
#include "session/student_index.h"

namespace grades {
namespace {
constexpr ItemId fromField = 1101, toField = 1102;
constexpr int anyExam = ExamTermIndex(Term::None), lowest = -999999999, highest = 12;
constexpr const char* gradeExpected = "Enter a grade level up to 12.";
constexpr int GradeTermList[] = {Term::Qtr1, Term::Qtr2, Term::Sem1, Term::Qtr3, Term::Qtr4, Term::Sem2,
                                 Term::Hex1, Term::Hex2, Term::Tri1, Term::Hex3, Term::Hex4, Term::Tri2,
                                 Term::Hex5, Term::Hex6, Term::Tri3, anyExam,    Term::Year};

bool isChosen(const GradesAndTerms& range, int heading) {
  return std::ranges::any_of(range.terms, [&](int row) { return GradeTermList[row] == std::min(heading, anyExam); });
}
}  // namespace

GradesAndTermsItems::GradesAndTermsItems(ItemId termList, GradesAndTerms& range)
    : range_(range),
      fields_({Field_Number(fromField, &GradeRange::fromGrade, lowest, highest, gradeExpected),
               Field_Number(toField, &GradeRange::toGrade, lowest, highest, gradeExpected)}),
      terms_(termList, nullptr) {
  for (const int heading : GradeTermList) List_AddRow(terms_, heading == anyExam ? "Exam" : TermNames[heading]);
  List_AllowMany(terms_);
  fields_.Show(range_);
  DlgItem_SelectText(fromField);
}

bool GradesAndTermsItems::Accept(ItemId hit) {
  range_.terms = List_SelectedRows(terms_);
  return fields_.Accept(hit, range_);
}

std::vector<GivenGrade> givenGrades(const StudentRun& run, const GradesAndTerms& range, WhichSet set) {
  std::vector<RunStudent> students = run.students(Who::Building);
  std::ranges::stable_sort(students, CompareStudents_GradeName, &RunStudent::slot);
  std::vector<GivenGrade> given;
  for (const RunStudent& student : students) {
    const StudentSummaryRecord& summary = *student.summary;
    if (!summary.IsRanked || !range.holds(summary)) continue;
    const auto first = std::ssize(given);
    for (const ScheduleSlot& slot : student.grades->slots) {
      if (!IsSectionActive(slot.course, slot.section)) continue;
      const TermType term = GetSectionTermCode(slot.course, slot.section);
      for (const auto [column, heading] : GradeColumnsForTermType(term, allCourses[slot.course]))
        if (isChosen(range, heading))
          given.push_back({&summary, slot.course, slot.section, gradeIn(slot.*set, column)});
    }
    std::ranges::stable_sort(given.begin() + first, given.end(), {}, &GivenGrade::course);
  }
  return given;
}
}  // namespace grades
