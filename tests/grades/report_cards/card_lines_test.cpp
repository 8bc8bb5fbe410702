#include "grades/report_cards/card_lines.h"

#include "card_school.h"
#include "grades/report_cards/ending_days.h"

using testing::ElementsAre;

namespace {
using CardLines = CardSchool;

TEST_F(CardLines, PutEveryGradeInItsPlace) {
  enum : unsigned { Sub1 = 1, Sub2 = 2, Sub3 = 4, TermGrade = 8, YearGrade = 16, Halves = Sub1 | Sub2 | TermGrade };
  using enum CardGrades;
  const struct {
    TermType family;
    unsigned flags;
    std::vector<TermType> sections;
    TermType asOf;
    CardGrades kind;
    const char* lines;  // each "grid: places"
  } cases[] = {{Term::Sem1, Halves, {Term::Sem1}, Term::Qtr1, Final, "0: 3 5"},
               {Term::Sem1, TermGrade, {Term::Sem1}, Term::Qtr1, Final, ""},
               {Term::Year, Halves, {Term::Sem2, Term::Sem1}, Term::Sem2, Final, "0: 3 4 5 6 8 9 10 11"},
               {Term::Year, Halves | YearGrade, {Term::Sem1, Term::Sem2}, Term::Sem2, Final, "0: 3 4 6 8 9 13 11 14"},
               {Term::Year, TermGrade, {Term::Sem1, Term::Sem1, Term::Sem2}, Term::Sem2, Final, "0: 5 6 10 11; 0: 5 6"},
               {Term::Sem1, Halves | Sub3, {Term::Sem1, Term::Sem2}, Term::Sem2, Final, "2: 2 3 4 5 6; 2: 7 8 9 10 11"},
               {Term::Qtr1, TermGrade, {Term::Qtr1, Term::Qtr3}, Term::Qtr2, Final, "0: 13 3"},
               {Term::YrTri,
                Halves | YearGrade,
                {Term::Tri1, Term::Tri2, Term::Tri3},
                Term::Tri3,
                Final,
                "1: 2 3 5 6 7 9 10 11 12 13 14"},
               {Term::Tri1, Halves | Sub3, {Term::Tri2}, Term::Tri2, Final, "1: 8 9"},
               {Term::Hex1, TermGrade, {Term::Hex3}, Term::Sem1, Final, "1: 12 6"},
               {Term::Year, Halves, {Term::Sem1, Term::Sem2}, Term::Qtr1, Midterm, "0: 3"},
               {Term::Year, Halves, {Term::Sem1, Term::Sem2}, Term::Qtr4, Midterm, "0: 9 11"},
               {Term::Year, Halves, {Term::Year}, Term::Sem2, Midterm, ""}};
  for (const auto& c : cases) {
    NewCoursesStruct& course = allCourses[Art] = {.IsReportCard = true,
                                                  .IsYearSem1Gr = (c.flags & YearGrade) != 0,
                                                  .IsTermGrade = (c.flags & TermGrade) != 0,
                                                  .IsSubTerm1Gr = (c.flags & Sub1) != 0,
                                                  .IsSubTerm2Gr = (c.flags & Sub2) != 0,
                                                  .IsSubTerm3Gr = (c.flags & Sub3) != 0,
                                                  .CourseTermType = static_cast<std::uint8_t>(c.family)};
    StuSchedGradesRec taken;
    for (std::uint8_t n = 0; n < c.sections.size(); ++n) {
      const auto section = static_cast<std::uint8_t>(n + 1);
      course.Sections[n] = {true, section, static_cast<std::uint8_t>(c.sections[n]), section};
      taken.slots[n] = {Art, section};
    }
    std::string lines;
    for (const CardLine& line : cardLines(taken, c.asOf, c.kind)) {
      Str_AppendTo(lines, "; ", Fmt("%d:", static_cast<int>(line.grid)));
      for (const CardGrade& grade : line.grades) lines += Fmt(" %d", grade.place);
    }
    EXPECT_EQ(lines, c.lines) << "case " << &c - cases;
  }
}

TEST_F(CardLines, CarryTheTeacherAndCommentOfTheLatestSection) {
  allCourses[English].Sections[1].Teacher = 2;
  CurrentAdminInfo->StudentComments = {"", "Excellent work", "Often late"};
  StuSchedGradesRec taken = schedule({graded(English, B, 2), graded(English, A)});
  taken.slots[0].first.comment[2] = 2;
  taken.slots[1].first.comment[2] = 1;
  const std::vector<CardLine> lines = cardLines(taken, Term::Sem2);
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_EQ(lines[0].teacher + ", " + lines[0].comment, "Berg, Often late");
  EXPECT_EQ(lines[0].byPlace()[6] + lines[0].byPlace()[11], "A B ");
}

TEST(EndingDays, AreCheckedAndSpannedThroughThePeriod) {
  const EndingDayNumbers days{36, 45, 60, 90, 120, 135, 150, 149};
  for (const TermType plausible : {Term::Sem1, Term::Qtr3, Term::Tri2, Term::Year})
    EXPECT_TRUE(EndingDaysArePlausible(days, plausible));
  for (const TermType odd : {Term::Sem2, Term::Qtr4, Term::Hex3}) EXPECT_FALSE(EndingDaysArePlausible(days, odd));
  std::vector<std::string> spans;
  for (const auto& [heading, range] : BuildAttendanceSpans(days, Term::Hex3))
    spans.push_back(Fmt("%s %d-%d", heading.c_str(), range->first + 1, range->last + 1));
  EXPECT_THAT(spans, ElementsAre("H1 1-36", "H2 37-60", "H3 61-90"));
}
}  // namespace
