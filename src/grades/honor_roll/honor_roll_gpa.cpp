#include "grades/honor_roll/honor_roll_gpa.h"

#include <map>
#include <numeric>

#include "grades/comments/teacher_comments.h"
#include "grades/gpa/gpa.h"
#include "grades/honor_roll/district_rows.h"
#include "grades/honor_roll/grade_check.h"
#include "grades/vocabulary/grade_values.h"
#include "session/course_table.h"
#include "session/district_rules.h"
#include "session/session.h"

namespace {
using grades::DistrictRows;
using grades::ruleOfDistrict;

// The totals of a student's grades in the period.
struct Tally {
  int level;
  bool semester;
  double points = 0, attempted = 0;
  int raised = 0;
  int a = 0, b = 0, c = 0, d = 0, f = 0;  // grades in each band
  std::map<int, bool> slots = {};         // those with a grade in this period; true: one that counts
};

using Band = int Tally::*;  // null: no band
using BandOf = Band (*)(int number, float value);
constexpr Band bandIf(bool holds, Band band, Band otherwise = nullptr) { return holds ? band : otherwise; }
Band bandOfNumber(int number, float) {
  constexpr Band bands[] = {&Tally::f, &Tally::d, &Tally::c, &Tally::b, &Tally::a};
  return number < 15 ? bands[number / 3] : nullptr;
}

// clang-format off
const DistrictRows<BandOf> bands{
    {District_HonorsCountFrom87And77, [](int, float v) { return bandIf(v >= 87 && v <= 93, &Tally::b, bandIf(v >= 77 && v <= 86, &Tally::c)); }},
    {District_HonorsCountFrom86And78, [](int, float v) { return bandIf(v >= 86 && v <= 92, &Tally::b, bandIf(v >= 78 && v <= 85, &Tally::c)); }},
    {District_HonorsCountFrom2To3, [](int, float v) { return bandIf(v >= 2 && v < 3, &Tally::c); }},
    {District_HonorsCountBelow86, [](int, float v) { return bandIf(v < 86, &Tally::c); }},
    {District_HonorsCountTwos, [](int, float v) { return bandIf(v == 2, &Tally::c); }},
    {nullptr, bandOfNumber}};

// True keeps the student off the level.
using Bars = bool (*)(const Tally&);
const DistrictRows<Bars> resultRules{
    {District_HonorsNeedManyA, [](const Tally& t) { return (t.level == 0 && t.a < 5) || (t.level == 1 && t.a < 3) ||
                                               (t.level == 2 && t.a + t.b < 4); }},
    {District_SecondHonorsAllowOneBNoC, [](const Tally& t) { return (t.level == 1 && (t.b > 1 || t.c > 0)) || (t.level == 3 && t.c > 1); }},
    {District_SecondHonorsNeedAForEachC, [](const Tally& t) { return t.level == 1 && t.c > t.a; }},
    {District_HonorsAllowOneAndTwoC, [](const Tally& t) { return (t.level == 0 && t.c > 1) || (t.level == 1 && t.c > 2); }},
    {District_HonorsAllowTwoBAndTwoC, [](const Tally& t) { return (t.level == 0 && t.b > 2) || (t.level == 1 && t.c > 2); }},
    {District_HonorsAllowOneBAndOneC, [](const Tally& t) { return (t.level == 0 && t.b > 1) || (t.level == 1 && t.c > 1); }},
    {District_HonorsAllowOneBNoCAndOneC, [](const Tally& t) { return (t.level == 0 && (t.b > 1 || t.c > 0)) || (t.level == 1 && t.c > 1); }},
    {District_SecondHonorsAllowOneC, [](const Tally& t) { return t.level == 1 && t.c > 1; }},
    {District_SecondHonorsAllowOneB, [](const Tally& t) { return (t.level == 1 && t.b > 1) || (t.level == 3 && t.c > 1); }},
    {District_HonorsNeedFullSchedule, [](const Tally& t) { return t.attempted < (t.semester ? 6 : 3); }},
    {District_HonorsAllowOneC, [](const Tally& t) { return t.c > 1; }},
    {District_HonorsNeedAForCAndD, [](const Tally& t) { return t.a < 2 * t.d + t.c; }},
    {District_SemesterHonorsAllowTwoLower, [](const Tally& t) { return t.semester && ((t.level == 0 && (t.b > 2 || t.c + t.d + t.f > 0)) ||
                                                              (t.level == 1 && (t.c > 2 || t.d + t.f > 0))); }},
    {District_SemesterHonorsAllowOneLower, [](const Tally& t) { return t.semester && ((t.level == 0 && (t.b > 1 || t.c + t.d + t.f > 0)) ||
                                                              (t.level == 1 && (t.c > 1 || t.d + t.f > 0))); }},
    {District_HonorsAllowOneD, [](const Tally& t) { return t.d > 1; }},
    {District_TopHonorsAllowOnlyA, [](const Tally& t) { return t.level == 0 && t.b + t.c + t.d + t.f > 0; }},
    {District_TopHonorsAllowOneC, [](const Tally& t) { return t.level == 0 && t.c > 1; }}};

// Courses by weight, from 1 to 4. All others weigh nothing.
const std::vector<IntRange> coursesByWeight[] = {
    {{4, 4}, {8, 8}, {12, 12}, {14, 14}, {21, 22}, {51, 51}, {54, 54}, {107, 107}, {117, 117}, {122, 122}},
    {{9, 9}, {13, 13}, {38, 38}, {46, 46}, {103, 103}},
    {{5, 6}, {15, 15}, {17, 20}, {23, 24}, {41, 45}, {47, 48}, {53, 53}, {56, 56}, {59, 61}, {104, 105}, {110, 110}},
    {{25, 25}, {30, 36}, {64, 67}, {69, 71}, {73, 73}, {75, 75}, {80, 81}, {83, 84}, {86, 89}, {92, 100}, {111, 112},
     {123, 128}, {133, 134}}};
// clang-format on

double weightOf(const CountedGrade& counted, int course, TermType term) {
  if (!District_WeighsHonorCoursesByNumber()) return counted.weight;
  for (int weight = 1; const std::vector<IntRange>& courses : coursesByWeight) {
    if (InRanges(courses, course))
      return static_cast<double>(weight) /
             countedColumns(Counting::Period, term, counted.section, counted.course).divisor;
    ++weight;
  }
  return 0;
}

bool isMissing(int grade) { return IsGradeExcludedFromGPA(grade) || (District_TakesGrade7AsMissing() && grade == 7); }

bool isLevelForEffort(int level) { return District_HasHonorLevelForEffort() && level == 0; }
bool commentBars(int comment, int level) {
  return isLevelForEffort(level) ? comment == 1 || comment == 2 : District_Comment13BarsHonors() && comment == 13;
}

void add(Tally& tally, const CountedGrade& counted, int course, const HonorRollQuery& query) {
  const GradeValueRow& value = GradeValueOf(counted.grade);
  tally.slots[counted.slot] |= value.IsInGPA;
  if (!value.IsInGPA) return;
  const double weight = weightOf(counted, course, query.term);
  tally.raised += counted.course.GradingScale == GradingScale::Raised && value.IsCredit;
  tally.attempted += weight;
  tally.points +=
      Num_RoundDecimals(DistrictGradePointValue(counted.course, counted.grade, query.gradeLevel), 3) * weight;
  if (const Band band = ruleOfDistrict(bands)(counted.grade, value.Value)) ++(tally.*band);
}

double averageOf(const std::vector<int>& marks) {
  if (marks.empty()) return 0;
  return Num_RoundDecimals(std::reduce(marks.begin(), marks.end(), 0.0) / static_cast<double>(marks.size()),
                           District_HonorRollDecimals());
}

HonorRollGpa resultOf(const Tally& tally, const StuSchedGradesRec& schedule, const HonorRollQuery& query) {
  if (tally.attempted == 0) return {};
  int courses = 0;
  std::vector<int> effort, responsibility;
  for (const auto [place, counts] : tally.slots) {
    const ScheduleSlot& slot = schedule.slots[place];
    courses += counts && (!District_CountsHonorCoursesFrom190() || slot.course >= 190);
    if (const int comment = slot.first.comment[TermComment]; counts && comment != 0) effort.push_back(comment);
    if (query.responsibility) std::ranges::copy(query.responsibility(slot.course), std::back_inserter(responsibility));
  }
  if (isLevelForEffort(query.level)) return {averageOf(effort)};
  if (District_ThirdHonorLevelNeedsF() && query.level == 2 && tally.f == 0)
    return {10};  // that level lists only lower averages

  HonorRollGpa result{.responsibility = averageOf(responsibility)};
  const Bars bars = ruleOfDistrict(resultRules);
  const bool barred = courses < District_HonorRollFewestCourses() || (bars && bars(tally)) ||
                      (District_HonorRollAsksResponsibility() && result.responsibility < 3);
  if (!barred) result.gpa = Num_RoundDecimals(tally.points / tally.attempted, District_HonorRollDecimals());
  return result;
}
}  // namespace

HonorRollGpa ComputeHonorRollGPA(const StuSchedGradesRec& schedule, const HonorRollQuery& query) {
  std::vector<CountedGrade> all;
  forCountedGrades(schedule, Counting::Period, query.term, [&](const CountedGrade& counted) {
    if (counted.course.IsHonorRoll) all.push_back(counted);
  });
  Tally tally{.level = query.level, .semester = IsSemester(query.term)};
  for (const CountedGrade& counted : all) {
    const ScheduleSlot& slot = schedule.slots[counted.slot];
    if (isMissing(counted.grade)) return {.incomplete = true};
    if (!HonorRollGradeCheck(counted.grade, counted.course.GradingScale, query.level)) return {};
    if (commentBars(slot.first.comment[TermComment], query.level)) return {};
    add(tally, counted, slot.course, query);
  }
  HonorRollGpa result = resultOf(tally, schedule, query);
  result.gpa += DistrictRaisedGradeBonus(tally.raised);
  return result;
}
