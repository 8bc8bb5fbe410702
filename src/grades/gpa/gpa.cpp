#include "grades/gpa/gpa.h"

#include <algorithm>
#include <span>

#include "grades/vocabulary/grade_values.h"
#include "session/course_table.h"
#include "session/district_rules.h"
#include "session/session.h"

namespace {
bool liesWithin(TermType whole, TermType term) { return (TermMask(term) & ~TermMask(whole)) == 0; }

CountedColumns one(GradeColumn column, TermType term, int divisor) { return {1, divisor, {column}, {term}}; }
CountedColumns firstOf(std::initializer_list<CountedColumns> choices) {
  const auto found = std::ranges::find_if(choices, [](const CountedColumns& c) { return c.count > 0; });
  return found == choices.end() ? CountedColumns{} : *found;
}

bool quarterLeavesOutSemester(TermType asOf, TermType section) {
  return District_QuarterLeavesOutSemester() && (asOf == Term::Qtr2 || asOf == Term::Qtr4) && IsSemester(section);
}
}  // namespace

CountedColumns countedColumns(Counting counting, TermType asOf, TermType section, const NewCoursesStruct& course) {
  if (!IsGradingPeriod(asOf) || !IsGradingPeriod(section)) return {};
  const auto ended = [&](TermType term) {
    return counting == Counting::Period ? TermEndsWithin(asOf, term) : TermEndsBy(asOf, term);
  };
  const std::span<const TermType> subTerms = subTermsOf(section, course);
  if (subTerms.empty()) return ended(section) ? one(GradeColumn::Term, section, 1) : CountedColumns{};

  const int sections = !isYearLong(section, course) ? 1 : course.CourseTermType == Term::Year ? 2 : 3;
  const bool onceAYear = sections > 1 && course.IsYearSem1Gr;
  const CountedColumns year =
      onceAYear && endsTheYear(section) ? one(GradeColumn::Year, Term::Year, 1) : CountedColumns{};
  const CountedColumns term = course.IsTermGrade ? one(GradeColumn::Term, section, sections) : CountedColumns{};
  CountedColumns parts;
  for (std::size_t n = 0; course.IsSubTerm1Gr && n < subTerms.size(); ++n) {
    if (!ended(subTerms[n])) continue;
    const auto place = static_cast<std::size_t>(parts.count++);
    parts.column[place] = subTermColumn(n);
    parts.term[place] = subTerms[n];
    parts.divisor = static_cast<int>(subTerms.size()) * sections;
  }

  if (counting == Counting::Period) {
    if (!ended(section)) return parts;
    if (liesWithin(asOf, section)) return firstOf({term, parts, year});
    if (term.count > 0 && quarterLeavesOutSemester(asOf, section)) return parts;
    return firstOf({parts, term, year});
  }
  if (onceAYear && TermEndsBy(asOf, Term::Year)) return year;
  if (onceAYear && counting == Counting::Credit) return {};
  if (ended(section)) return firstOf({term, parts});
  return counting == Counting::Credit && course.IsTermGrade ? CountedColumns{} : parts;
}

bool IsGradeSlotForCourse(GradeColumn column, const NewCoursesStruct& course, TermType section) {
  if (CreditStartGrade(course) == 13) return false;
  const CountedColumns counted = countedColumns(Counting::Credit, Term::Qtr4, section, course);
  return std::ranges::count(std::span(counted.column).first(static_cast<std::size_t>(counted.count)), column) > 0;
}

void forCountedGrades(const StuSchedGradesRec& schedule, Counting counting, TermType asOf,
                      const std::function<void(const CountedGrade&)>& use, bool withoutPeriod) {
  std::vector<std::pair<int, int>> taken;  // course and index
  for (int place = 0; place < std::ssize(schedule.slots); ++place)
    if (const int course = schedule.slots[place].course) taken.emplace_back(course, place);
  std::ranges::sort(taken);
  for (const auto& [number, place] : taken) {
    const ScheduleSlot& slot = schedule.slots[place];
    const TermType section = GetSectionTermCode(slot.course, slot.section);
    if (section == Term::None || !(withoutPeriod || IsSectionActive(slot.course, slot.section))) continue;
    const NewCoursesStruct& course = allCourses[static_cast<std::size_t>(number)];
    const CountedColumns counted = countedColumns(counting, asOf, section, course);
    for (std::size_t k = 0; k < static_cast<std::size_t>(counted.count); ++k)
      use({place, course, section, counted.term[k], counted.column[k], gradeIn(slot.first, counted.column[k]),
           static_cast<double>(course.Weight) / counted.divisor});
  }
}

float DistrictGradePointValue(const NewCoursesStruct& course, int grade, int gradeLevel, bool weighted) {
  if (District_OffersUnweightedGpa() && !weighted) return GetGradeValueByScale(grade, GradingScale::Regular);
  const DistrictScale own = District_GradeScale();
  const bool holds = own.holds && own.holds(gradeLevel, CurrentSchoolYear);
  const int scale = holds ? own.scale : own.otherwise;
  const float bonus = course.GradingScale == GradingScale::Raised ? (holds ? own.bonus : own.otherBonus) : 0;
  return GetGradeValueByScale(grade, scale == ScaleOfCourse ? course.GradingScale : scale) + bonus;
}

bool CourseCountsInGpa(const NewCoursesStruct& course, Counting counting, const GpaQuery& query) {
  const int start = GpaStartGrade(course);
  const bool cumulative = query.carriedIn && counting == Counting::ThroughTerm;
  return start != 13 && (!cumulative || (start != 14 && query.gradeLevel >= start));
}

double DistrictRaisedGradeBonus(int raised) { return District_AddsToGpaForRaisedGrades() ? raised * 0.05 : 0; }

Gpa gpa(const StuSchedGradesRec& schedule, Counting counting, const GpaQuery& query) {
  Gpa sum;
  const bool cumulative = query.carriedIn && counting == Counting::ThroughTerm;
  if (query.onto) {
    sum.points = query.onto->points;
    sum.attempted = query.onto->attempted;
  } else if (cumulative) {
    sum.points = Num_RoundDecimals(schedule.gradePoints, 3);
    sum.attempted = Num_RoundDecimals(schedule.attempted, 3);
    sum.raised = schedule.prevNumRaisedGrades;
  }
  const auto pointsOf = [&](const CountedGrade& g) {
    if (!query.onto) return DistrictGradePointValue(g.course, g.grade, query.gradeLevel, query.weighted);
    return GetGradeValueByScale(g.grade, query.weighted ? g.course.GradingScale : GradingScale::Regular);
  };
  const auto add = [&](const CountedGrade& g) {
    if (!CourseCountsInGpa(g.course, counting, query)) return;
    const GradeValueRow& value = GradeValueOf(g.grade);
    if (IsGradeExcludedFromGPA(g.grade)) {
      ++sum.incomplete;
    } else if (value.IsInGPA) {
      sum.raised += g.course.GradingScale == GradingScale::Raised && value.IsCredit;
      sum.attempted += g.weight;
      sum.points += Num_RoundDecimals(pointsOf(g), 3) * g.weight;
    }
  };
  forCountedGrades(schedule, counting, query.asOf, add, query.withoutPeriod);

  if (sum.attempted != 0) sum.gpa = Num_RoundDecimals(sum.points / sum.attempted, query.decimals);
  if (query.onto && !query.weighted) sum.raised = 0;
  if (query.districtBonus && !query.onto) sum.gpa += DistrictRaisedGradeBonus(sum.raised);
  return sum;
}

double credits(const StuSchedGradesRec& schedule, TermType asOf, int gradeLevel, bool withoutPeriod) {
  double sum = schedule.earned;
  forCountedGrades(
      schedule, Counting::Credit, asOf,
      [&](const CountedGrade& g) {
        const int start = CreditStartGrade(g.course);
        if (start != 13 && gradeLevel >= start && GradeValueOf(g.grade).IsCredit) sum += g.weight;
      },
      withoutPeriod);
  return sum;
}

bool LoadGradingTables() { return ReadGradeNames() && LoadCourseData(); }
