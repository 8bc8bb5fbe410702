#include "grades/summary_labels/summary_label.h"

#include <algorithm>

#include "grades/vocabulary/grade_values.h"
#include "session/district_rules.h"
#include "session/preferences.h"
#include "students/records/grad_standards.h"

namespace grades {
namespace {
int SummaryLabelColumnOfGrade(const CountedGrade& counted) {
  constexpr int secondSemester = 2;  // a time frame's number
  if (Preferences.ScheduleSort == 0) return TermInTimeFrame(secondSemester, counted.section) ? 1 : 0;
  if (District_SummaryLabelGoesByTrimester() &&
      counted.course.IsSubTerm1Gr) {  // puts parts of a semester in the trimester they end in
    const bool ofPart = counted.column <= GradeColumn::SubTerm3;
    if (counted.section == Term::Sem1 && counted.column == GradeColumn::SubTerm3) return 1;
    if (counted.section == Term::Sem2 && ofPart) return counted.column == GradeColumn::SubTerm1 ? 1 : 2;
  }
  return std::clamp(TermSortRank_ByTrimester(counted.section), 0, 2);
}

std::string creditText(const CountedGrade& counted, int gradeLevel) {
  if (gradeLevel < CreditStartGrade(counted.course) || !GradeValueOf(counted.grade).IsCredit) return "";
  if (counted.weight >= 1) return Fmt("%.2f", counted.weight);
  return Fmt(".%02d", static_cast<int>((counted.weight + 0.00001) * 100));
}

const char* statusIn(const std::vector<StandardsBasicRow>* tests, char subject) {
  if (!tests) return "??";
  const char* status = "        ";
  for (const StandardsBasicRow& test : *tests) {
    if (test.RecordType != BstRecord || test.BasicTest != subject) continue;
    if (BasicResult_MeetsStandard(test.BasicResult)) return "Pass";
    status = "Not Pass";
  }
  return status;
}
}  // namespace

SummaryLabel summaryLabelOf(const RunStudent& student, TermType term) {
  const StuSchedGradesRec& schedule = *student.grades;
  const int grade = student.summary->Grade;
  SummaryLabel label{student.summary, student.contacts->GraduationDate};
  forCountedGrades(schedule, Counting::Credit, term, [&](const CountedGrade& counted) {
    if (!counted.course.IsReportCard) return;
    const ScheduleSlot& slot = schedule.slots[counted.slot];
    const auto period = static_cast<std::int16_t>(GetSectionPeriod(slot.course, slot.section).value_or(0));
    label.entries.push_back({{counted.section, slot.course, period, slot.section},
                             SummaryLabelColumnOfGrade(counted),
                             counted.course.CourseName.str(),
                             GradeValueOf(counted.grade).Name.str(),
                             creditText(counted, grade)});
  });
  const CumStartGrades start = GetCumStartGrades(schedule);
  if (grade >= start.credit || grade >= start.gpa) label.credits = credits(schedule, term, grade);
  if (grade >= start.gpa)
    label.cumulative = gpa(schedule, Counting::ThroughTerm, {.asOf = term, .gradeLevel = grade, .carriedIn = true});
  return label;
}

bool IsGradStatusGrade(int grade) {
  return StateSelector == Minnesota && grade >= 8 && grade <= (CurrentSchoolYear == 1998 ? 11 : 12);
}

std::string gradStatusLine(const std::vector<StandardsBasicRow>* tests) {
  return Fmt("GRAD Status   Read:%s  Math:%s  Write:%s", statusIn(tests, 'R'), statusIn(tests, 'M'),
             statusIn(tests, 'W'));
}

LabelColumns distribute(std::span<const SummaryLabelEntry> entries, int rows) {
  constexpr int tried[3][6] = {{0, 2, 1, 3, 5, 4}, {1, 2, 0, 4, 5, 3}, {2, 0, 1, 5, 3, 4}};
  LabelColumns columns;
  for (const SummaryLabelEntry& entry : entries) {
    const auto& order = tried[entry.column];
    const auto* free = std::ranges::find_if(order, [&](int column) { return std::ssize(columns[column]) < rows; });
    if (free != std::end(order)) columns[*free].push_back(&entry);
  }
  for (auto& column : columns) std::ranges::stable_sort(column, ScheduleLineBefore, &SummaryLabelEntry::section);
  return columns;
}

}  // namespace grades
