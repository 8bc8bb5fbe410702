#include "grades/rank/class_rank.h"

#include "graded_school.h"
#include "grades/rank/class_rank_report.h"
#include "students/runs/student_run.h"

using testing::ElementsAre;

namespace {
class Rank : public GradedSchool {
 protected:
  static std::vector<int> places(TermType asOf) {
    const ClassRanks ranks = ComputeClassRank(*StudentRun::load(Rows::Schedules), asOf);
    std::vector<int> all;
    for (int n = 1; n < std::ssize(MemoryList) && MemoryList[n].IsInUse; ++n) all.push_back(ranks.of(n).place);
    return all;
  }
};

TEST_F(Rank, EqualAveragesShareAPlace) {
  for (const float points : {37.F, 35.F, 39.F, 37.F, 0.F}) enroll("A", 11, schedule({}, points > 0 ? 10 : 0, points));
  enroll("Not ranked", 11, schedule({}, 10, 40), [](StudentsRow& s) { s.IsRanked = false; });
  enroll("Incomplete", 11, schedule({graded(Art, Incomplete)}, 10, 38));
  enroll("Other grade", 12, schedule({}, 10, 10));
  EXPECT_THAT(places(Term::Sem1), ElementsAre(2, 4, 1, 2, 0, 0, 0, 1));
  EXPECT_THAT(places(Term::None), ElementsAre(3, 5, 1, 3, 0, 0, 2, 1));
}

TEST(RankPercentile, IsCutOff) {
  for (const auto [place, of, percentile] : {std::array{1, 4, 87}, {2, 4, 62}, {4, 4, 12}, {1, 1, 50}, {4, 5, 29}})
    EXPECT_EQ((ClassRank{place, of}.percentile()), percentile);
}

TEST_F(Rank, FollowsTheRulesOfTheDistrict) {
  StuSchedGradesRec raised = schedule({}, 20, 80);
  raised.prevNumRaisedGrades = 4;
  for (const StuSchedGradesRec& grades : {schedule({}, 10, 43), schedule({}, 19.5, 80), raised})
    enroll("A", 12, grades);
  const struct {
    int district, year;
    std::vector<int> places;
  } cases[] = {{625, 2017, {1, 2, 3}},  {1006, 2017, {1, 1, 1}}, {2284, 2017, {1, 3, 2}},
               {1674, 2010, {1, 2, 3}}, {1674, 2009, {3, 1, 1}}, {1674, 2008, {3, 1, 2}}};
  for (const auto& c : cases) {
    DistrictNumber = c.district;
    CurrentSchoolYear = static_cast<std::int16_t>(c.year);
    EXPECT_EQ(places(Term::None), c.places) << c.district << " in " << c.year;
  }
}

TEST_F(Rank, IsListedByPlaceAndByName) {
  enroll("Vang", 11, schedule({graded(English, A)}, 10, 30));
  enroll("Adams-Featherstone", 11, schedule({graded(Art, Incomplete)}, 10, 40), [](auto& s) { s.FirstName = "Josie"; });
  enroll("Berg", 11, schedule({graded(Art, F)}, 10, 30));
  enroll("Hidden", 11, {}, [](StudentsRow& s) { s.IsRanked = false; });
  ui.pick(2701, "11").click(OK);
  print();
  RunClassRank();
  EXPECT_EQ(page(0)[0], "Grade 11 Class Rank at the end of Sem 1.");
  EXPECT_THAT(page(0)[3], testing::StartsWith("Vang, Jo | 1/2 | 75 | 10.000"));
  EXPECT_EQ(page(1)[0], "Grade 11 Class Rank at end of Sem 1.");
  EXPECT_THAT(page(1)[3], testing::StartsWith("Adams-Featherstone, Josie | Unable to Rank"));

  ui.click(OK);  // the first grade that has students
  askForFile();
  RunClassRank();
  EXPECT_THAT(
      written(),
      ElementsAre("Name\tGrade\tEnd of Term\tRank\t%tile\tPrev Cred Earned\tTot Cred Earned\tPrev Cred Att\t"
                  "Tot Cred Att\tPrev Gr Pts\tTot Gr Pts\tCum GPA",
                  "Vang, Jo\t11\tSem 1\t1/2\t75\t 10.000\t 10.500\t 10.000\t 10.500\t  30.000\t  32.000\t  3.048",
                  "Berg, Jo\t11\tSem 1\t2/2\t25\t 10.000\t 10.000\t 10.000\t 10.500\t  30.000\t  30.000\t  2.857",
                  "Adams-Featherstone, Jo\t11\tSem 1\tUnable to Rank\t\t 10.000\t 10.000\t 10.000\t 10.000\t"
                  "  40.000\t  40.000\t  4.000"));
}

TEST_F(Rank, TheBeginningOfTheYearIsNotRemembered) {
  Preferences.MarkingSystem = 1;
  Preferences.GradingPeriod = 4;
  ui.pick(2702, "Semesters").click(2401).click(OK).answer("No students found in the selected grade level.");
  RunClassRank();
  EXPECT_EQ(Preferences.MarkingSystem, 1);
  EXPECT_EQ(Preferences.GradingPeriod, 4);
}
}  // namespace
