#include "scheduling/course_data/course_edits.h"
#include "scheduling/editing/school_fixture.h"
#include "scheduling/grading_schemes.h"
#include "scheduling/schedules/schedule_edits.h"
#include "scheduling/section_tally.h"
#include "scheduling/section_texts.h"

namespace {
using namespace scheduling;
using testing::ElementsAre;
using CourseRulesTest = EditingFixture;

TEST_F(CourseRulesTest, TheTallyCountsRequestsByTermAndOnlyThisBuilding) {
  put(clark, {{algebra}, {algebra}, {band, 0, LockedIntoSection}, {band, 0, Term::Sem2}, {art}, {art, 61}});
  SectionTally tally = *BuildSectionTally();
  EXPECT_THAT(tally.courses[algebra].requests, ElementsAre(1, 1, 0));
  EXPECT_THAT(tally.courses[band].requests, ElementsAre(0, 1, 1));
  EXPECT_EQ(SectionTally_Get(algebra, 1, tally), 2);
  EXPECT_EQ(SectionTally_CountForTerm(algebra, 3, tally), 3);
  EXPECT_EQ(SectionTally_CountForTerm(art, 1, tally), 2);
  EXPECT_FALSE(SectionTally_CourseHasSectioned(band, tally));
  EXPECT_EQ(SectionChoices({algebra}, tally)[1].text,
            "Yr Sem\xA0"
            "1  Per 1  Full\xA0"
            "2 \xA0"
            "1    ");

  StuSchedGradesRec before, after{.slots = {{{band, 1}}}};
  ReadStudentRecord_ScheduleGrades(clark, false, before);
  put(clark, {after.slots[0]});
  SectionTally_Replace(before, after, tally);
  EXPECT_TRUE(tally == *BuildSectionTally());
}

TEST_F(CourseRulesTest, SectionsAreWrittenAsTheStatesWantThem) {
  CourseSectionRec& section = allCourses[art].Sections[0];
  const std::tuple<int, const char*, const char*, const char*> cases[] = {{Iowa, "1234", "12340000", "12340000"},
                                                                          {Iowa, "623", "06230000", "06230000"},
                                                                          {Iowa, "123456", "123456", "123456"},
                                                                          {Nebraska, "12345", "012345", "01-2345"}};
  for (const auto& [state, typed, stored, filed] : cases) {
    StateSelector = state;
    EXPECT_EQ(SetSectionInstitution(section, typed), "");
    EXPECT_EQ(section.InstitutionProviding, stored);
    EXPECT_EQ(FormatInstitutionProviding(art, 1), filed);
  }
  EXPECT_NE(SetSectionInstitution(section, "1000000"), "");
  EXPECT_NE(SetSectionFte(section, "10"), "");
  EXPECT_EQ(SetSectionFte(section, "0.3"), "");
  EXPECT_EQ(FormatSupplementalFte(art, 1), "0.300");
  EXPECT_EQ(FormatSupplementalFte(art, 2), "?");
}

TEST_F(CourseRulesTest, TermsAndPeriodsFollowWhatIsEligible) {
  NewCoursesStruct course{.CourseTermType = Term::YrTri};
  CourseSectionRec& section = course.Sections[AddNewSection(course) - 1];
  EXPECT_EQ(section.TermCode, Term::Tri1);
  EXPECT_NE(SetSectionTerm(course, section, Term::None), "");
  SetSectionTerm(course, section, Term::Tri3);
  EXPECT_EQ(section.EligibleTerms, 4);
  SetSectionPeriod(section, 3);
  SetSectionEligiblePeriod(section, 5, true, Ticks::One);
  EXPECT_EQ(section.Period, 3);
  SetSectionEligiblePeriod(section, 3, false, Ticks::One);
  EXPECT_EQ(section.Period, 5);
  SetSectionEligiblePeriod(section, 5, false, Ticks::All);
  EXPECT_EQ(section.Period, NoPeriod);
  for (int n = 2; n <= 60; ++n) EXPECT_EQ(AddNewSection(course), n);
  EXPECT_EQ(AddNewSection(course), 0);
}

TEST_F(CourseRulesTest, AGradingSchemeIsPicturedAndDecidesWhichGradesAreTyped) {
  const struct {
    TermType family;
    GradingScheme scheme;
    bool exam;
    TermType section;
    const char *picture, *finals, *midterms;
  } cases[] = {{Term::Year,
                {2, true, true},
                false,
                Term::Sem1,
                "qr qr       sm    qr qr       sm       YR",
                "Q1 Q2 S1",
                "Q1 Q2"},
               {Term::Year,
                {2, true, true},
                true,
                Term::Sem2,
                "qr qr       sm    qr qr       sm    ex YR",
                "Q3 Q4 S2 Ex Yr",
                "Q3 Q4"},
               {Term::Sem1, {3, true}, true, Term::Sem1, "hx hx hx ex SM", "S1 Ex H1 H2 H3", "H1 H2 H3"},
               {Term::YrTri, {2}, true, Term::Tri2, "HX HX ex    HX HX ex    HX HX ex", "Ex H3 H4", "H3 H4"},
               {Term::Qtr1, {0, true}, false, Term::Qtr3, "            QR", "Q3 Ex", "Q3"}};
  for (const auto& c : cases) {
    addCourse(art, "ART", c.family, {{c.section, 1}});
    SetGradingScheme(allCourses[art], c.scheme);
    allCourses[art].IsTermExam = c.exam;
    EXPECT_TRUE(IsValidGradingScheme(allCourses[art]));
    EXPECT_EQ(FormatRequiredGradesPattern(allCourses[art]), Fmt("%-50s", c.picture));
    for (const auto& [marks, expected] : {std::pair{Marks::Final, c.finals}, {Marks::Midterm, c.midterms}}) {
      std::string typed;
      for (const GradeHeading& heading : GradeHeaderColumns)
        if (GradeUnder(heading, {art, 1}, marks)) Str_AppendTo(typed, " ", heading.title);
      EXPECT_EQ(typed, expected);
    }
  }
  EXPECT_FALSE(IsValidGradingScheme({.CourseTermType = Term::Year}));
}
}  // namespace
