#include "grades/transcripts/transcript_totals.h"
#include "transcript_school.h"

namespace {
using Totals = TranscriptSchool;
constexpr TranscriptSpan Everything{TranscriptSpan::Through, 2018};

TEST_F(Totals, LinesComeByYearAndTermAndAMissingYearIsToldOnce) {
  const std::vector lines = {line(2016, Term::Sem2, Art, A), line(2017, Term::Sem1, English, A),
                             line(2017, Term::Sem1, Art, A), transferred(line(2017, Term::Sem2, English, A)),
                             line(2017, Term::Year, English, A)};
  record(1, {lines.rbegin(), lines.rend()});
  EXPECT_EQ(transcriptOf(1).lines, lines);
  DistrictNumber = 1684;
  EXPECT_EQ(transcriptOf(1).lines[1], lines[3]);

  record(2, {line(2000, Term::Sem1, Art, A), line(2000, Term::Sem2, Art, A)});
  ui.answer("There are currently no courses for the 99-00 school year.");
  EXPECT_EQ(transcriptOf(2).lines.size(), 2U);
}

TEST_F(Totals, BaseValuesAndLinesAddUp) {
  constexpr std::int16_t Unknown = 400;
  TranscriptLine noCredit = line(2016, Term::Sem2, Algebra, Pass);
  noCredit.IsStudentInGCR = false;
  const StudentTranscript transcript{
      {.CreditsEarned = 2, .CreditsAttempted = 2, .GradePoints = 6},
      {line(2016, Term::Sem1, English, A), line(2016, Term::Sem1, Art, Pass), noCredit,
       line(2017, Term::Sem1, Calculus, B), line(2017, Term::Sem1, Algebra, F), line(2017, Term::Sem1, Art, Unknown),
       line(2017, Term::Sem2, English, Incomplete), line(2017, Term::Sem2, Art, 0), line(2017, Term::Sem2, 77, A)}};
  const TranscriptTables tables = TranscriptTables::load().value();
  const auto figures = [&](TranscriptSpan span, GpaRules rules = GpaRules::District) {
    const GpaSums s = gpaSums(tables, transcript, {.Grade = 11}, span, rules);
    return Fmt("%.3f %.3f %.3f %.3f %d %d", s.earned, s.attempted, s.points, s.gpa, s.ungraded, s.raised);
  };
  EXPECT_EQ(figures(Everything), "4.000 4.000 12.000 3.000 2 1");
  EXPECT_EQ(figures(Everything, GpaRules::None), "4.000 4.000 11.000 2.750 2 1");
  EXPECT_EQ(figures({TranscriptSpan::Through, 2016}), "3.000 2.500 8.000 3.200 0 0");
  EXPECT_EQ(figures({TranscriptSpan::OneYear, 2017, Term::Sem1}), "1.000 1.500 4.000 2.667 0 1");
  EXPECT_EQ(lineGradeText(tables, transcript.lines[5]), "??");
}

TEST_F(Totals, DistrictsHaveTheirRules) {
  const struct {
    int district, year, level, course, scale;
    double gpa;  // for a B (3; raised 4, lowered 2.5) of a junior with resident status 1
  } cases[] = {{625, 2010, 9, 1, 1, 4},     {2284, 2010, 9, 1, 1, 4.05}, {1594, 2010, 9, 1, 1, 3},
               {2474, 2010, 9, 1, 2, 3.5},  {2474, 2011, 9, 1, 2, 2.5},  {2046, 2007, 10, 1, 1, 4.5},
               {2046, 2007, 11, 1, 1, 3.5}, {1674, 2008, 9, 1, 1, 3},    {1928, 2011, 12, 1, 0, 4},
               {1928, 2012, 12, 1, 0, 3},   {1212, 2010, 8, 34, 0, 3},   {1212, 2010, 8, 35, 0, 0},
               {1212, 2010, 7, 34, 0, 0},   {1016, 2010, 8, 34, 0, 0}};
  for (const auto& c : cases) {
    DistrictNumber = c.district;
    TranscriptCourse taken = course(c.year, c.course, "", 1);
    taken.GradingScaleType = static_cast<std::uint8_t>(c.scale);
    const TranscriptTables tables({&taken, 1},
                                  TranscriptGradesOf(c.year, GradeValueTable{{{}, {}, {"B", 3, true, true, 4, 2.5}}}));
    TranscriptLine only = line(taken.Year, Term::Sem1, taken.CourseNum, 2);
    only.GradeLevel = static_cast<std::int16_t>(c.level);
    EXPECT_DOUBLE_EQ(gpaSums(tables, {.lines = {only}}, {.Grade = 11, .ResidentStatus = 1}, Everything).gpa, c.gpa)
        << c.district << " in " << c.year << ", grade " << c.level;
  }
}
}  // namespace
