#include "grades/gpa/gpa_detail.h"

#include "grades/vocabulary/grade_values.h"

std::vector<CumDetailLine> GpaDetailLines(const StuSchedGradesRec& schedule, Counting counting, const GpaQuery& query) {
  std::vector<CumDetailLine> lines;
  forCountedGrades(schedule, counting, query.asOf, [&](const CountedGrade& counted) {
    const ScheduleSlot& slot = schedule.slots[counted.slot];
    const auto period = static_cast<std::int16_t>(GetSectionPeriod(slot.course, slot.section).value_or(0));
    const GradeValueRow& value = GradeValueOf(counted.grade);
    CumDetailLine line{
        .section = {counted.section, slot.course, period, slot.section},
        .ColumnTerm = counted.term,
        .GradeNumber = counted.grade,
        .CountsInGPA = CourseCountsInGpa(counted.course, counting, query),
        .CountsForCredit = IsGradeSlotForCourse(counted.column, counted.course, counted.section) &&
                           query.gradeLevel >= CreditStartGrade(counted.course),
        .GradeInGPA = value.IsInGPA,
        .GradeIsCredit = value.IsCredit,
        .CourseWeight = counted.course.Weight,
        .PointValue = DistrictGradePointValue(counted.course, counted.grade, query.gradeLevel, query.weighted)};
    line.Incomplete = line.CountsInGPA && IsGradeExcludedFromGPA(counted.grade);
    if (line.CountsInGPA && line.GradeInGPA && !line.Incomplete) {
      line.EffWeight = counted.weight;
      line.LinePoints = Num_RoundDecimals(line.PointValue, 3) * counted.weight;
    }
    if (line.CountsForCredit && line.GradeIsCredit) line.CreditEarned = counted.weight;
    lines.push_back(line);
  });
  return lines;
}

std::vector<CumDetailLine> BuildCumDetailList(const StuSchedGradesRec& schedule, TermType asOf, int gradeLevel) {
  return GpaDetailLines(schedule, Counting::ThroughTerm, {.asOf = asOf, .gradeLevel = gradeLevel, .carriedIn = true});
}
