#include "grades/gpa/gpa.h"

#include <gtest/gtest.h>

#include <sstream>
#include <string>

#include "session/admin_info.h"
#include "session/course_table.h"
#include "session/district_rules.h"
#include "session/session.h"

namespace {
struct Progress {  // of a section, as of S1 S2 Q1 Q2 Q3 Q4 T1 T2 T3 H1 H2 H3 H4 H5 H6
  TermType section;
  bool thirds;
  const char *throughTerm, *period;
};
// W: the whole section counts. E: it ends here. Digits: the parts that have a grade of their own here.
constexpr Progress progress[] = {
    {Term::Sem1, false, "W W 1 W W W 1 W W - 1 W W W W", "W - 1 E2 - - 1 E2 - - 1 E2 - - -"},
    {Term::Sem1, true, "W W 1 W W W 12 W W 1 12 W W W W", "W - 1 E23 - - 12 E3 - 1 2 E3 - - -"},
    {Term::Sem2, false, "- W - - 1 W - - W - - - - 1 W", "- W - - 1 E2 - - E12 - - - - 1 E2"},
    {Term::Sem2, true, "- W - - 1 W - 1 W - - - 1 12 W", "- W - - 1 E23 - 1 E23 - - - 1 2 E3"},
    {Term::Tri1, false, "W W 1 W W W W W W 1 W W W W W", "W - 1 E2 - - W - - 1 E2 - - - -"},
    {Term::Tri2, false, "1 W - 1 W W - W W - - 1 W W W", "1 E2 - 1 E2 - - W - - - 1 E2 - -"},
    {Term::Tri3, false, "- W - - - W - - W - - - - 1 W", "- W - - - E12 - - W - - - - 1 E2"},
    {Term::Qtr1, false, "W W W W W W W W W - W W W W W", "E - E - - - E - - - E - - - -"},
    {Term::Qtr2, false, "W W - W W W - W W - - W W W W", "E - - E - - - E - - - E - - -"},
    {Term::Qtr3, false, "- W - - W W - - W - - - - W W", "- E - - E - - - E - - - - E -"},
    {Term::Qtr4, false, "- W - - - W - - W - - - - - W", "- E - - - E - - E - - - - - E"},
    {Term::Hex1, false, "W W W W W W W W W W W W W W W", "E - E - - - E - - E - - - - -"},
    {Term::Hex2, false, "W W - W W W W W W - W W W W W", "E - - E - - E - - - E - - - -"},
    {Term::Hex3, false, "W W - W W W - W W - - W W W W", "E - - E - - - E - - - E - - -"},
    {Term::Hex4, false, "- W - - W W - W W - - - W W W", "- E - - E - - E - - - - E - -"},
    {Term::Hex5, false, "- W - - - W - - W - - - - W W", "- E - - - E - - E - - - - E -"},
    {Term::Hex6, false, "- W - - - W - - W - - - - - W", "- E - - - E - - E - - - - - E"}};

// "T" for the term's grade, otherwise the digits of the parts.
std::string Expected(std::string cell, const NewCoursesStruct& course, TermType section, bool credit) {
  const std::size_t parts = subTermsOf(section, course).size();
  if (cell == "-") return "";
  if (parts == 0) return "T";
  const char first = cell[0];
  if (first == 'W') cell = course.IsTermGrade ? "T" : parts == 2 ? "12" : "123";
  if (first == 'E') cell = course.IsSubTerm1Gr ? cell.substr(1) : "T";
  if (cell != "T" && (!course.IsSubTerm1Gr || (credit && course.IsTermGrade))) return "";
  return cell;
}
std::string Text(const CountedColumns& counted) {
  std::string text;
  for (std::size_t n = 0; n < static_cast<std::size_t>(counted.count); ++n)
    text += counted.column[n] == GradeColumn::Term       ? 'T'
            : counted.column[n] == GradeColumn::Year     ? 'Y'
            : counted.column[n] == GradeColumn::SubTerm3 ? '3'
                                                         : static_cast<char>('1' + static_cast<int>(counted.column[n]));
  return text;
}
std::string WithTerms(const CountedColumns& counted) {  // "1 Q1 /2"
  std::string text = Text(counted);
  for (std::size_t n = 0; n < static_cast<std::size_t>(counted.count); ++n)
    text += std::string(" ") + TermShortNames[static_cast<std::size_t>(counted.term[n])];
  return text + " /" + std::to_string(counted.divisor);
}

class GpaTest : public testing::Test {
 protected:
  static constexpr int A = 13, B = 10, Pass = 20;
  void SetUp() override {
    allCourses.assign(CourseCount, {});
    GradeValueTable& grades = CurrentAdminInfo->GradeValues;
    grades = {};
    grades[A] = {.Name = "A ", .Value = 4, .IsCredit = true, .IsInGPA = true, .RaisedValue = 5, .LoweredValue = 3};
    grades[B] = {.Name = "B ", .Value = 3, .IsCredit = true, .IsInGPA = true, .RaisedValue = 4, .LoweredValue = 2};
    grades[Pass] = {.Name = "P ", .IsCredit = true};
    CurrentSchoolYear = 2017;
    for (std::size_t n = 1; n <= 5; ++n) {
      allCourses[n] = {.Weight = 1, .GradCreditVal = 4, .GpaVal = 5, .IsTermGrade = true, .CourseTermType = Term::Sem1};
      for (const TermType term : {Term::Sem1, Term::Sem2})
        allCourses[n].Sections[static_cast<std::size_t>(term - 2)] = {.IsInUse = true,
                                                                      .SectionID = static_cast<std::uint8_t>(term - 1),
                                                                      .TermCode = static_cast<std::uint8_t>(term)};
    }
  }
  void TearDown() override {
    allCourses.assign(CourseCount, {});
    CurrentAdminInfo->GradeValues = {};
    DistrictNumber = 0;
    CurrentSchoolYear = 0;
  }
  void Take(int course, int grade, TermType section = Term::Sem1) {
    schedule.slots[next++] = {.course = static_cast<std::int16_t>(course),
                              .section = static_cast<std::uint8_t>(section - 1),
                              .first = {.term = static_cast<std::uint8_t>(grade)}};
  }
  StuSchedGradesRec schedule;
  std::size_t next = 0;
};
}  // namespace

TEST(CountedColumns, OfEverySectionAsOfEveryTerm) {
  for (const auto& [section, thirds, throughTerm, period] : progress)
    for (const auto& [termGrade, subTermGrades] : {std::pair(true, false), {false, true}, {true, true}}) {
      const NewCoursesStruct course{
          .IsTermGrade = termGrade, .IsSubTerm1Gr = subTermGrades, .IsSubTerm3Gr = thirds, .CourseTermType = 2};
      std::istringstream through(throughTerm), inPeriod(period);
      std::string cell;
      for (TermType asOf = Term::Sem1; asOf <= Term::Hex6; ++asOf) {
        SCOPED_TRACE(Fmt("%s as of %s, %d %d", TermNames[section], TermNames[asOf], termGrade, subTermGrades));
        through >> cell;
        EXPECT_EQ(Text(countedColumns(Counting::Credit, asOf, section, course)), Expected(cell, course, section, true));
        EXPECT_EQ(Text(countedColumns(Counting::ThroughTerm, asOf, section, course)),
                  Expected(cell, course, section, false));
        inPeriod >> cell;
        EXPECT_EQ(Text(countedColumns(Counting::Period, asOf, section, course)),
                  Expected(cell, course, section, false));
      }
    }
}

TEST(CountedColumns, ShareTheWeightOfTheCourse) {
  using Course = NewCoursesStruct;
  const Course both{.IsTermGrade = true, .IsSubTerm1Gr = true, .CourseTermType = 2};
  const Course thirds{.IsTermGrade = true, .IsSubTerm1Gr = true, .IsSubTerm3Gr = true, .CourseTermType = 2};
  const Course once{.IsYearSem1Gr = true, .IsTermGrade = true, .CourseTermType = 1};
  const Course onlyOnce{.IsYearSem1Gr = true, .CourseTermType = 1};
  const Course year{.IsTermGrade = true, .IsSubTerm1Gr = true, .CourseTermType = 1};
  const Course trimesters{.IsSubTerm1Gr = true, .CourseTermType = 17};
  const struct {
    TermType asOf, section;
    const Course& course;
    const char *credit, *throughTerm, *period;
  } cases[] = {
      {Term::Qtr1, Term::Sem1, both, " /1", "1 Q1 /2", "1 Q1 /2"},
      {Term::Qtr2, Term::Sem1, thirds, "T S1 /1", "T S1 /1", "23 H2 H3 /3"},
      {Term::Sem2, Term::Sem1, once, " /1", " /1", " /1"},
      {Term::Sem2, Term::Sem2, once, "Y Yr /1", "Y Yr /1", "T S2 /2"},
      {Term::Sem1, Term::Sem1, once, " /1", "T S1 /2", "T S1 /2"},
      {Term::Qtr4, Term::Sem2, onlyOnce, "Y Yr /1", "Y Yr /1", "Y Yr /1"},
      {Term::Qtr3, Term::Sem2, year, " /1", "1 Q3 /4", "1 Q3 /4"},
      {Term::Sem1, Term::Tri2, trimesters, "1 H3 /6", "1 H3 /6", "1 H3 /6"},
      {Term::Sem1, Term::Year, year, " /1", " /1", " /1"},
      {Term::Year, Term::Sem1, year, " /1", " /1", " /1"},
      {Term::None, Term::Sem1, year, " /1", " /1", " /1"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(Fmt("%s as of %s", TermNames[c.section], TermNames[c.asOf]));
    EXPECT_EQ(WithTerms(countedColumns(Counting::Credit, c.asOf, c.section, c.course)), c.credit);
    EXPECT_EQ(WithTerms(countedColumns(Counting::ThroughTerm, c.asOf, c.section, c.course)), c.throughTerm);
    EXPECT_EQ(WithTerms(countedColumns(Counting::Period, c.asOf, c.section, c.course)), c.period);
  }
  const Course term{.IsTermGrade = true, .CourseTermType = 2};
  DistrictNumber = 1176;
  EXPECT_EQ(Text(countedColumns(Counting::Period, Term::Qtr2, Term::Sem1, term)), "");
  EXPECT_EQ(Text(countedColumns(Counting::Period, Term::Qtr2, Term::Sem1, both)), "2");
  EXPECT_EQ(Text(countedColumns(Counting::Period, Term::Sem1, Term::Sem1, term)), "T");
  DistrictNumber = 0;

  Course earns = once;
  EXPECT_FALSE(IsGradeSlotForCourse(GradeColumn::Year, earns, Term::Sem2));
  earns.GradCreditVal = 1;
  EXPECT_TRUE(IsGradeSlotForCourse(GradeColumn::Year, earns, Term::Sem2));
  EXPECT_FALSE(IsGradeSlotForCourse(GradeColumn::Term, earns, Term::Sem2));
}

TEST_F(GpaTest, CountsWhatHasBeenGraded) {
  schedule.earned = 12;
  schedule.attempted = 12.5F;
  schedule.gradePoints = 40;
  const GpaQuery cumulative{.asOf = Term::Sem1, .gradeLevel = 9, .carriedIn = true};
  EXPECT_EQ(gpa(schedule, Counting::ThroughTerm, cumulative).gpa, 3.2);
  EXPECT_EQ(gpa(schedule, Counting::ThroughTerm, {.asOf = Term::Sem1, .gradeLevel = 9}).gpa, 0);

  allCourses[4].GpaVal = 1;  // never in the cumulative average
  allCourses[5].GpaVal = 0;
  Take(1, A);
  Take(2, 1);
  Take(3, Pass);
  Take(4, B);
  Take(5, B);
  Take(1, B, Term::Sem2);
  const Gpa year = gpa(schedule, Counting::ThroughTerm, {.asOf = Term::Sem1, .gradeLevel = 9});
  EXPECT_EQ(std::tuple(year.gpa, year.points, year.attempted, year.incomplete), std::tuple(3.5, 7.0, 2.0, 1));
  const Gpa total = gpa(schedule, Counting::ThroughTerm, cumulative);
  EXPECT_EQ(std::tuple(total.gpa, total.points, total.attempted), std::tuple(3.259, 44.0, 13.5));
  EXPECT_EQ(gpa(schedule, Counting::ThroughTerm, {.asOf = Term::Sem1, .gradeLevel = 8, .carriedIn = true}).gpa, 3.2);
  EXPECT_EQ(gpa(schedule, Counting::Period, {.asOf = Term::Sem2, .gradeLevel = 9}).gpa, 3);
  EXPECT_EQ(credits(schedule, Term::Sem1, 9), 16);
  EXPECT_EQ(credits(schedule, Term::None, 9), 12);
  EXPECT_EQ(credits(schedule, Term::Sem1, 8), 12);
}

TEST_F(GpaTest, SharesAYearsCreditBetweenSemesters) {
  allCourses[1].CourseTermType = Term::Year;
  Take(1, A);
  Take(1, A, Term::Sem2);
  EXPECT_EQ(credits(schedule, Term::Sem1, 9), 0.5);
  EXPECT_EQ(credits(schedule, Term::Sem2, 9), 1);
}

TEST_F(GpaTest, SectionsWithoutAPeriodCountWhereTheyAreEdited) {
  allCourses[1].Sections[0].Period = 255;
  Take(1, A);
  EXPECT_EQ(credits(schedule, Term::Sem2, 9), 0);
  EXPECT_EQ(credits(schedule, Term::Sem2, 9, true), 1);
  EXPECT_EQ(gpa(schedule, Counting::ThroughTerm, {.asOf = Term::Sem2, .gradeLevel = 9, .withoutPeriod = true}).gpa, 4);
}

TEST_F(GpaTest, ContinuesTheSumsOfATranscript) {
  const Gpa before{.points = 30, .attempted = 10, .raised = 7};
  DistrictNumber = 2284;
  const auto continued = [&](bool weighted) {
    const Gpa sum =
        gpa(schedule, Counting::ThroughTerm,
            {.asOf = Term::Sem1, .gradeLevel = 9, .carriedIn = true, .weighted = weighted, .onto = &before});
    return std::tuple(sum.gpa, sum.attempted, sum.raised);
  };
  EXPECT_EQ(continued(true), std::tuple(3.0, 10.0, 0));
  allCourses[1].GradingScale = GradingScale::Raised;
  Take(1, A);
  EXPECT_EQ(continued(true), std::tuple(3.182, 11.0, 1));
  EXPECT_EQ(continued(false), std::tuple(3.091, 11.0, 0));
}

TEST_F(GpaTest, DistrictsValueGradesInTheirOwnWay) {
  allCourses[1].GradingScale = GradingScale::Raised;
  const struct {
    int district, year, gradeLevel;
    float raisedCourse, regularCourse;
  } cases[] = {{0, 2017, 10, 5, 4},    {2046, 2017, 10, 4.5F, 4}, {2046, 2006, 10, 5.5F, 5}, {2046, 2006, 11, 4.5F, 4},
               {1928, 2010, 12, 5, 4}, {1928, 2005, 10, 5, 5},    {1674, 2008, 10, 3.5F, 3}, {1674, 2008, 11, 5, 4},
               {1109, 2013, 12, 5, 5}, {1594, 2017, 10, 4, 4},    {1184, 2017, 10, 5, 4}};
  for (const auto& c : cases) {
    SCOPED_TRACE(Fmt("district %d, %d, grade %d", c.district, c.year, c.gradeLevel));
    DistrictNumber = c.district;
    CurrentSchoolYear = static_cast<std::int16_t>(c.year);
    EXPECT_EQ(DistrictGradePointValue(allCourses[1], A, c.gradeLevel), c.raisedCourse);
    EXPECT_EQ(DistrictGradePointValue(allCourses[2], A, c.gradeLevel), c.regularCourse);
  }
  DistrictNumber = 1184;
  EXPECT_EQ(DistrictGradePointValue(allCourses[1], A, 10, false), 4);

  EXPECT_TRUE(CohortRule_Dist1773(1, 2006) && CohortRule_Dist1773(7, 2003));
  EXPECT_FALSE(CohortRule_Dist1773(2, 2006) || CohortRule_Dist2046(9, 2008));
}

TEST_F(GpaTest, RaisedGradesEarnABonus) {
  DistrictNumber = 2284;
  schedule.prevNumRaisedGrades = 1;
  for (const int course : {1, 2}) {
    allCourses[static_cast<std::size_t>(course)].GradingScale = GradingScale::Raised;
    CurrentAdminInfo->GradeValues[B].RaisedValue = 3.5F;
    Take(course, B);
  }
  const GpaQuery query{.asOf = Term::Sem1, .gradeLevel = 9, .carriedIn = true};
  EXPECT_DOUBLE_EQ(gpa(schedule, Counting::ThroughTerm, query).gpa, 3.65);
  EXPECT_DOUBLE_EQ(gpa(schedule, Counting::Period, query).gpa, 3.6);
  EXPECT_EQ(gpa(schedule, Counting::Period, {.asOf = Term::Sem1, .gradeLevel = 9, .districtBonus = false}).gpa, 3.5);
}
