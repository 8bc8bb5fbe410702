#include "grades/honor_roll/grade_check.h"

#include "grades/honor_roll/district_rows.h"
#include "grades/vocabulary/grade_values.h"
#include "session/course_table.h"

namespace {
using grades::DistrictRows;

// Most districts number their grades from 2 for F to 14 for A+; others use percentages as values.
struct Grade {
  int number;
  double value;  // on the regular scale
  int level;
  bool counts, raised;  // in averages; the course's scale
  bool isIn(int low, int high) const { return number >= low && number <= high; }
};
using Bars = bool (*)(Grade);

// clang-format off
const DistrictRows<Bars> firstLevelTopGrades{
    {{1229},       [](Grade g) { return g.level == 0 && g.value < 96; }},
    {{1624, 2503}, [](Grade g) { return g.level == 0 && g.value < 94; }},
    {{1952, 1196}, [](Grade g) { return g.level == 0 && g.value < 93; }},
    {{1128},       [](Grade g) { return g.level == 0 && !g.isIn(13, 14); }},
    {{2647},       [](Grade g) { return g.level == 0 && g.value < 4; }},
    {{},           [](Grade g) { return g.level == 0 && !g.isIn(12, 14); }}};

const DistrictRows<Bars> firstLevelMinimum{
    {{1274, 1106, 1824}, [](Grade g) { return g.level == 0 && g.number < 10; }},
    {{1304, 1305},       [](Grade g) { return g.level == 0 && g.value < 87; }},
    {{2106, 2196},       [](Grade g) { return g.level == 0 && g.value < 86; }},
    {{1833, 1805},       [](Grade g) { return g.level == 0 && g.value < 85; }},
    {{1229},             [](Grade g) { return g.level == 1 && g.value < 87; }},
    {{1961},             [](Grade g) { return g.level == 0 && (g.number < 9 || g.number == 22); }},
    {{2169},             [](Grade g) { return g.level == 0 && g.number == 4; }},
    {{2647},             [](Grade g) { return g.level == 0 && g.value < 3; }},
    {{1208},             [](Grade g) { return g.level == 0 && g.number < (g.raised ? 8 : 9); }},
    {{},                 [](Grade g) { return g.level == 0 && g.number < 9; }}};

const DistrictRows<Bars> secondLevelMinimum{
    {{1624, 2503}, [](Grade g) { return (g.level == 1 || g.level == 2) && g.value < 87; }},
    {{1833},       [](Grade g) { return g.level == 1 && g.value < 86; }},
    {{1196},       [](Grade g) { return g.level == 1 && g.value < 85; }},
    {{1142},       [](Grade g) { return g.level == 2 && g.number < 9; }},
    {{2013},       [](Grade g) { return g.level == 1 && g.number < 10; }},
    {{1990},       [](Grade g) { return g.level == 1 && g.number < 7; }},
    {{2647},       [](Grade g) { return g.level == 1 && g.value < 3; }},
    {{},           [](Grade g) { return g.level == 1 && g.number < 9; }}};

const DistrictRows<Bars> allLevelsMinimum{
    {{1005, 1032, 1041, 1075, 1083, 1098, 1183, 1206, 1278, 1328, 1344, 1378, 1397, 1422, 1449,
      1611, 1758, 1912, 2014, 2094, 2112, 2119, 2306, 2358, 2488, 2489, 2496, 2693, 2747},
                                           [](Grade g) { return g.number <= 2; }},
    {{1106, 1274, 1371, 1824, 2013, 2029}, [](Grade g) { return g.number <= 6; }},
    {{1535},                               [](Grade g) { return g.number <= 3; }},
    {{1990},                               [](Grade g) { return g.number <= 4; }},
    {{1961},                               [](Grade g) { return g.number <= 5 || g.isIn(23, 24); }},
    {{2169},                               [](Grade g) { return g.isIn(5, 6); }},
    {{2276},                               [](Grade g) { return g.isIn(10, 13); }},
    {{2455},                               [](Grade g) { return g.isIn(11, 14); }},
    {{1464, 1624, 1805, 1833, 2106, 2503}, [](Grade g) { return g.value < 77; }},
    {{1952, 1985},                         [](Grade g) { return g.value < 78; }},
    {{1229, 1304, 1305, 1993},             [](Grade g) { return g.value < 80; }},
    {{2196},                               [](Grade g) { return g.value < 82; }},
    {{1704, 2647},                         [](Grade g) { return g.value < 2; }},
    {{2015},                               [](Grade g) { return g.value < 1.6; }},
    {{1385},                               [](Grade g) { return g.value <= 1.33; }},
    {{},                                   [](Grade g) { return g.number <= 5; }}};

bool isNamed(Grade g, std::string_view name) { return Str_CompareNoCase(GradeValueOf(g.number).Name, name) == 0; }

// Whatever the switches of District.ini say.
const DistrictRows<Bars> always{
    {{1785, 1786}, [](Grade g) { return g.isIn(15, 16); }},
    {{1541},       [](Grade g) { return g.isIn(15, 18) || g.number < 2; }},
    {{1258},       [](Grade g) { return g.counts && g.value < 70; }},
    {{1836},       [](Grade g) { return g.counts && g.level <= 1 && g.value < (g.level == 0 ? 93 : 86); }},
    {{1975},       [](Grade g) { return g.counts && g.level <= 1 && g.value < (g.level == 0 ? 93 : 85); }},
    {{1036},       [](Grade g) { return g.number == 22; }},
    {{1190},       [](Grade g) { return isNamed(g, "IP") || isNamed(g, "IF"); }},
    {{1598},       [](Grade g) { return g.counts && g.level <= 1 && g.number < (g.level == 0 ? 6 : 3); }},
    {{2358},       [](Grade g) { return g.counts && g.number <= 2; }}};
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
