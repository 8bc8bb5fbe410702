#include "grades/honor_roll/honor_roll.h"

#include "graded_school.h"
#include "grades/comments/teacher_comments.h"
#include "grades/honor_roll/grade_check.h"
#include "grades/honor_roll/honor_roll_gpa.h"
#include "grades/honor_roll/honor_roll_report.h"
#include "sql/tables/Sql_SB.h"
#include "students/runs/student_run.h"

using testing::ElementsAre;

namespace {
class Honors : public GradedSchool {
 protected:
  static StuSchedGradesRec with(std::uint8_t english, std::uint8_t algebra, std::uint8_t art) {
    return schedule({graded(English, english), graded(Algebra, algebra), graded(Art, art)});
  }
  static HonorRollTable table() {
    return BuildHonorRollTable(*StudentRun::load(Rows::General | Rows::Schedules), Term::Sem1).value();
  }
};

TEST_F(Honors, TheAverageFollowsTheDistrict) {
  const struct {
    int district, level;
    StuSchedGradesRec grades;
    double gpa;
  } cases[] = {{625, 0, with(A, A, B), 3.667}, {2192, 0, with(A, A, B), 3.67},  {625, 0, with(A, Pass, B), 3.5},
               {1229, 0, with(A, A, A), 4},    {1229, 0, with(A, A, Pass), 0},  {1264, 0, with(A, A, A), 0},
               {1099, 2, with(C, C, D), 10},   {1099, 2, with(C, C, F), 1.333}, {1833, 0, with(A, A, A), 0},
               {1358, 1, with(A, C, C), 0},    {1358, 1, with(A, B, C), 3},     {2569, 0, with(A, A, BPlus), 0},
               {1253, 1, with(A, A, A), 0},    {2169, 0, with(A, A, C), 0},     {1785, 0, with(A, A, Pass), 0}};
  for (const auto& c : cases) {
    DistrictNumber = c.district;
    EXPECT_DOUBLE_EQ(ComputeHonorRollGPA(c.grades, {Term::Sem1, c.level, 9}).gpa, c.gpa) << c.district;
  }
  DistrictNumber = 1424;
  StuSchedGradesRec effort = with(F, F, F);
  effort.slots[0].first.comment[TermComment] = 4;
  effort.slots[1].first.comment[TermComment] = 3;
  EXPECT_EQ(ComputeHonorRollGPA(effort, {Term::Sem1, 0, 9}).gpa, 3.5);
}

TEST_F(Honors, ASingleGradeCanBar) {
  const struct {
    std::uint8_t HonorRollSettings::*rule;
    int district, level, highestBarred;
  } cases[] = {{&HonorRollSettings::FirstLevelTopGradesRule, 625, 0, BPlus},
               {&HonorRollSettings::FirstLevelTopGradesRule, 625, 1, Incomplete},
               {&HonorRollSettings::FirstLevelMinimumGradeRule, 625, 0, BMinus - 1},
               {&HonorRollSettings::FirstLevelMinimumGradeRule, 1229, 0, Incomplete},
               {&HonorRollSettings::SecondLevelMinimumGradeRule, 2013, 1, BMinus},
               {&HonorRollSettings::SecondLevelMinimumGradeRule, 625, 1, BMinus - 1},
               {&HonorRollSettings::AllLevelsMinimumGradeRule, 625, 3, D + 1},
               {&HonorRollSettings::AllLevelsMinimumGradeRule, 1385, 0, D}};
  for (const auto& c : cases) {
    HonorRoll = {};
    HonorRoll.*c.rule = 1;
    DistrictNumber = c.district;
    for (int grade = F; grade <= Pass; ++grade)
      EXPECT_EQ(HonorRollGradeCheck(grade, 0, c.level), grade > c.highestBarred) << c.district << ", " << grade;
  }
}

TEST_F(Honors, AStudentIsOnOneLevelInMostDistricts) {
  HonorRoll = {3, {"A", "B", "C"}, {3.667, 2.667, 2}};
  const int best = enroll("Best", 9, with(A, A, A)), missing = enroll("Missing", 9, with(A, A, Incomplete));
  const int excluded = enroll("Excluded", 9, with(A, A, A), [](StudentsRow& s) { s.IsNotInHonorRoll = true; });
  const struct {
    int district;
    Lines ofBest, ofMissing;
  } cases[] = {{625, {"A"}, {}}, {1858, {"A", "B"}, {}}, {2647, {"A", "B", "C"}, {}}, {1099, {"A"}, {}}};
  for (const auto& c : cases) {
    DistrictNumber = c.district;
    EXPECT_EQ(table().levelNamesOf(best), c.ofBest) << c.district;
    EXPECT_EQ(table().levelNamesOf(missing), c.ofMissing) << c.district;
    EXPECT_EQ(table().levelNamesOf(excluded), Lines{});
  }
  DistrictNumber = 1486;  // its semester levels are third and fourth
  EXPECT_THAT(table().levelNamesOf(best), ElementsAre("C"));
}

TEST_F(Honors, TwoDistrictsAskForResponsibility) {
  DistrictNumber = 1001;
  const int reliable = enroll("Reliable", 9, with(A, A, A)), careless = enroll("Careless", 9, with(A, A, A));
  for (TableName* name : AllTableNames())
    if (std::string_view(name->base()).starts_with("SB_")) TestDatabase_Make({name});
  const auto mark = [](int student, const char* benchmark, const char* symbol, int day = 1) {
    return SBResult{.key = {"01", "01", "01", benchmark, "C002", symbol},
                    .term = "S1",
                    .year = 17,
                    .date = Date_RecordToSeconds({2017, 10, static_cast<std::int16_t>(day)}),
                    .stuRefNum = StuRefNumOf(student)};
  };
  const SBResult results[] = {mark(reliable, "01", "4", 2), mark(reliable, "01", "1"), mark(reliable, "02", "3"),
                              mark(reliable, "03", "2"), mark(careless, "01", "2")};
  ASSERT_TRUE(SqlSucceeded(SqlInsertResults_SB(errors, results)));
  const HonorRollTable made = table();
  ASSERT_EQ(made.levels[0].students.size(), 1u);
  EXPECT_EQ(made.levels[0].students[0].responsibility, 3);
  EXPECT_EQ(made.levelNamesOf(careless), Lines{});
}

TEST_F(Honors, IsPrintedAndWritten) {
  enroll("Vang", 9, with(A, A, B), [](StudentsRow& s) { s.Gender = 'M'; });
  enroll("Adams", 10, with(A, A, A));
  enroll("Lund", 9, with(D, D, D));
  Preferences.HonorRollPrintGpa = 1;
  ui.click(OK);
  print();
  RunHonorRoll();
  EXPECT_THAT(page(0), ElementsAre("   A Honor Roll                         Sem 1", "# | Name | Gr | GPA",
                                   "1 | Vang, Jo |  9 | 3.667", "2 | Adams, Jo | 10 | 4.000"));
  EXPECT_EQ(page(1).back(), "Nobody is on this list.");

  ui.click(1001).click(OK, "Alt");
  askForFile().click(OK);
  RunHonorRoll();
  EXPECT_THAT(written(),
              ElementsAre("Stu #\tFull Name\tFirst Name\tLast Name\tGrade\tGPA\tHonor Roll\tTerm\tSon / Daughter",
                          "103\tLund, Jo\tJo\tLund\t 9\t\tAll Students\tSem 1\tdaughter",
                          "101\tVang, Jo\tJo\tVang\t 9\t\tAll Students\tSem 1\tson",
                          "102\tAdams, Jo\tJo\tAdams\t10\t\tAll Students\tSem 1\tdaughter"));
}
}  // namespace
