#include "grades/honor_roll/grade_check.h"

#include "grades/honor_roll/district_rows.h"
#include "grades/vocabulary/grade_values.h"
#include "session/course_table.h"
#include "session/district_rules.h"

namespace {
using grades::DistrictRows;

// Most districts number their grades from 2 for F to 14 for A+; others use percentages as values.
struct Grade {
  int number;
  double value;  // on the regular scale
  int level;
  bool counts, raised;  // in averages; on the raised scale
  bool isIn(int low, int high) const { return number >= low && number <= high; }
};
using Bars = bool (*)(Grade);

// clang-format off
const DistrictRows<Bars> firstLevelTopGrades{
    {District_TopHonorsFrom96, [](Grade g) { return g.level == 0 && g.value < 96; }},
    {District_TopHonorsFrom94, [](Grade g) { return g.level == 0 && g.value < 94; }},
    {District_TopHonorsFrom93, [](Grade g) { return g.level == 0 && g.value < 93; }},
    {District_TopHonorsFromA, [](Grade g) { return g.level == 0 && !g.isIn(13, 14); }},
    {District_TopHonorsFrom4, [](Grade g) { return g.level == 0 && g.value < 4; }},
    {nullptr, [](Grade g) { return g.level == 0 && !g.isIn(12, 14); }}};

const DistrictRows<Bars> firstLevelMinimum{
    {District_FirstHonorsFromB, [](Grade g) { return g.level == 0 && g.number < 10; }},
    {District_FirstHonorsFrom87, [](Grade g) { return g.level == 0 && g.value < 87; }},
    {District_FirstHonorsFrom86, [](Grade g) { return g.level == 0 && g.value < 86; }},
    {District_FirstHonorsFrom85, [](Grade g) { return g.level == 0 && g.value < 85; }},
    {District_SecondHonorsFrom87, [](Grade g) { return g.level == 1 && g.value < 87; }},
    {District_FirstHonorsBarGrade22, [](Grade g) { return g.level == 0 && (g.number < 9 || g.number == 22); }},
    {District_FirstHonorsBarGrade4, [](Grade g) { return g.level == 0 && g.number == 4; }},
    {District_FirstHonorsFrom3, [](Grade g) { return g.level == 0 && g.value < 3; }},
    {District_FirstHonorsFromCPlusIfRaised, [](Grade g) { return g.level == 0 && g.number < (g.raised ? 8 : 9); }},
    {nullptr, [](Grade g) { return g.level == 0 && g.number < 9; }}};

const DistrictRows<Bars> secondLevelMinimum{
    {District_LowerHonorsFrom87, [](Grade g) { return (g.level == 1 || g.level == 2) && g.value < 87; }},
    {District_SecondHonorsFrom86, [](Grade g) { return g.level == 1 && g.value < 86; }},
    {District_SecondHonorsFrom85, [](Grade g) { return g.level == 1 && g.value < 85; }},
    {District_ThirdHonorsFromBMinus, [](Grade g) { return g.level == 2 && g.number < 9; }},
    {District_SecondHonorsFromB, [](Grade g) { return g.level == 1 && g.number < 10; }},
    {District_SecondHonorsFromC, [](Grade g) { return g.level == 1 && g.number < 7; }},
    {District_SecondHonorsFrom3, [](Grade g) { return g.level == 1 && g.value < 3; }},
    {nullptr, [](Grade g) { return g.level == 1 && g.number < 9; }}};

const DistrictRows<Bars> allLevelsMinimum{
    {District_HonorsBarF, [](Grade g) { return g.number <= 2; }},
    {District_HonorsFromC, [](Grade g) { return g.number <= 6; }},
    {District_HonorsFromD, [](Grade g) { return g.number <= 3; }},
    {District_HonorsFromDPlus, [](Grade g) { return g.number <= 4; }},
    {District_HonorsBarGrades23And24, [](Grade g) { return g.number <= 5 || g.isIn(23, 24); }},
    {District_HonorsBarGrades5And6, [](Grade g) { return g.isIn(5, 6); }},
    {District_HonorsBarGrades10To13, [](Grade g) { return g.isIn(10, 13); }},
    {District_HonorsBarGrades11To14, [](Grade g) { return g.isIn(11, 14); }},
    {District_HonorsFrom77, [](Grade g) { return g.value < 77; }},
    {District_HonorsFrom78, [](Grade g) { return g.value < 78; }},
    {District_HonorsFrom80, [](Grade g) { return g.value < 80; }},
    {District_HonorsFrom82, [](Grade g) { return g.value < 82; }},
    {District_HonorsFrom2, [](Grade g) { return g.value < 2; }},
    {District_HonorsFrom1Point6, [](Grade g) { return g.value < 1.6; }},
    {District_HonorsAbove1Point33, [](Grade g) { return g.value <= 1.33; }},
    {nullptr, [](Grade g) { return g.number <= 5; }}};

bool isNamed(Grade g, std::string_view name) { return Str_CompareNoCase(GradeValueOf(g.number).Name, name) == 0; }

// Apply whatever the switches in District.ini say.
const DistrictRows<Bars> always{
    {District_HonorsBarGrades15And16, [](Grade g) { return g.isIn(15, 16); }},
    {District_HonorsBarGrades15To18, [](Grade g) { return g.isIn(15, 18) || g.number < 2; }},
    {District_HonorsFrom70, [](Grade g) { return g.counts && g.value < 70; }},
    {District_HonorsFrom93And86, [](Grade g) { return g.counts && g.level <= 1 && g.value < (g.level == 0 ? 93 : 86); }},
    {District_HonorsFrom93And85, [](Grade g) { return g.counts && g.level <= 1 && g.value < (g.level == 0 ? 93 : 85); }},
    {District_HonorsBarGrade22, [](Grade g) { return g.number == 22; }},
    {District_HonorsBarIPAndIF, [](Grade g) { return isNamed(g, "IP") || isNamed(g, "IF"); }},
    {District_HonorsFromGrades6And3, [](Grade g) { return g.counts && g.level <= 1 && g.number < (g.level == 0 ? 6 : 3); }},
    {District_HonorsAlwaysBarF, [](Grade g) { return g.counts && g.number <= 2; }}};
// clang-format on
}  // namespace

bool HonorRollGradeCheck(int number, int gradingScale, int level) {
  const GradeValueRow& row = GradeValueOf(number);
  const Grade grade{number, row.Value, level, row.IsInGPA, gradingScale == GradingScale::Raised};
  const auto bars = [&](const DistrictRows<Bars>& rows) {
    const Bars rule = grades::ruleOfDistrict(rows);
    return rule && rule(grade);
  };
  if (bars(always)) return false;
  return !grade.counts || !((HonorRoll.FirstLevelTopGradesRule && bars(firstLevelTopGrades)) ||
                            (HonorRoll.FirstLevelMinimumGradeRule && bars(firstLevelMinimum)) ||
                            (HonorRoll.SecondLevelMinimumGradeRule && bars(secondLevelMinimum)) ||
                            (HonorRoll.AllLevelsMinimumGradeRule && bars(allLevelsMinimum)));
}
