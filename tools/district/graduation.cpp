// Minnesota's graduation standards: the years of the classes.
#include "sample.h"
#include "sql/names.h"

namespace {
constexpr int firstGradeWithYear = 8, lastGrade = 12;

bool addYears(Sample& sample) {
  const Value values[] = {Arg(sample.order.year + lastGrade + 1), Arg(firstGradeWithYear), Arg(lastGrade)};
  return SqlSucceeded(SqlDefaultConnection.run(
      sample.errors, "UPDATE " + SqlName(names::Students) + " SET GradStandardYear=?-Grade WHERE Grade BETWEEN ? AND ?",
      values));
}
}  // namespace

static bool addGraduationStandards(Sample& sample) { return sample.order.state != Minnesota || addYears(sample); }

const SampleStep step{"graduation standards", {"schedules"}, addGraduationStandards};
