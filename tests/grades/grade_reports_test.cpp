#include "graded_school.h"
#include "grades/gpa/gpa_detail.h"
#include "grades/gpa/gpa_report.h"
#include "grades/gpa/show_gpa.h"
#include "grades/honor_roll/honor_roll_report.h"
#include "grades/rank/class_rank_report.h"
#include "grades/reports/grade_distribution.h"
#include "grades/reports/grade_report.h"

using testing::ElementsAre;

namespace {
class GradeReports : public GradedSchool {
 protected:
  static constexpr int Qtr1 = 0, Sem1 = 2;  // rows of the list of terms
  GradeReports() {
    ScheduleSlot algebra = graded(Algebra, F);
    algebra.midterm.subTerm[0] = D;
    enroll("Vang", 9, schedule({algebra, graded(English, D)}));
    enroll("Adams", 10, schedule({graded(English, A), graded(Algebra, F), graded(Art, Incomplete)}, 12.5, 40));
    enroll("Not ranked", 9, schedule({graded(Art, F)}), [](StudentsRow& s) { s.IsRanked = s.IsMember = false; });
  }
};

TEST_F(GradeReports, ListWhoHasTheChosenGrades) {
  ui.type(1102, "13")
      .click(OK)
      .answer("up to 12")
      .type(1102, "0")
      .type(1101, "12")
      .click(2403)
      .row(2601, F)
      .row(2601, D)
      .row(2602, Sem1)
      .click(OK);
  print();
  RunGradeReport();
  const auto row = testing::ContainsRegex<const char*>;
  ASSERT_EQ(ui.printed.size(), 3u);
  EXPECT_THAT(page(0), ElementsAre(row("^Grade Report. +Grade level 0 to 12.$"), row("^Name"), row("Vang.*ENGLISH"),
                                   row("Vang.*ALGEBRA"), row("Adams.*ALGEBRA")));
  EXPECT_THAT(page(1).back(), row("Vang.*Olson"));
  EXPECT_THAT(page(2).back(), row("Adams.*Berg"));

  ui.row(2601, D).row(2602, Qtr1).click(OK);
  askForFile();
  RunMidtermGradeReport();
  EXPECT_THAT(written(), ElementsAre("Name\tNumber\tGrade\tMark\tCourse\tCrs #\tSection\tTeacher",
                                     "Vang, Jo\t      101\t 9\tD \tALGEBRA\t  2\t2\tBerg"));

  ui.click(OK).answer("at least one grade").row(2601, D).click(OK).answer("one term");
  ui.type(1101, "12").row(2602, Qtr1).click(OK).answer("No students matched the selection criteria.");
  RunGradeReport();
}

TEST_F(GradeReports, CountGradesByCourseLevelAndTeacher) {
  ui.type(1101, "10").type(1102, "3").row(2601, Qtr1).row(2601, Sem1).click(OK);
  askForFile();
  RunGradeDistribution();
  Lines lines = written();
  for (std::string& line : lines) std::ranges::replace(line, '\t', ',');
  EXPECT_THAT(lines,
              ElementsAre("Course/Grade/Teacher,S,U,A+,A,A-,B+,B,B-,C+,C,C-,D+,D,D-,F,I,NONE",
                          "ENGLISH 1,0,0,0,2,0,0,0,0,0,0,0,0,2,0,0,0,0", "ALGEBRA 2,0,0,0,0,0,0,0,0,0,0,0,0,0,0,4,0,0",
                          "ART 3,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,2,0", "Grade  9,0,0,0,0,0,0,0,0,0,0,0,0,2,0,2,0,0",
                          "Grade 10,0,0,0,2,0,0,0,0,0,0,0,0,0,0,2,2,0", "Olson,0,0,0,2,0,0,0,0,0,0,0,0,2,0,0,2,0",
                          "Berg,0,0,0,0,0,0,0,0,0,0,0,0,0,0,4,0,0"));
}

TEST_F(GradeReports, ListEverybodysAverages) {
  ui.click(2409).type(1101, "9").type(1102, "10").click(OK);
  askForFile();
  RunGradePointAverages();
  EXPECT_THAT(written(),
              ElementsAre("Advisor\tGrade\tName\tNumber\tSem 1 GPA\tYear GPA\tCum GPA start\tCum GPA after Sem 1\t"
                          "Cum Grade Points\tCum Att Credits\tCredits start\tCredits after Sem 1",
                          "Olson\t9\tVang, Jo\t101\t 0.500\t 0.500\t 0.000\t 0.500\t 0.500\t 1.000\t  0.000\t  0.500",
                          "Olson\t10\tAdams, Jo\t102\t 2.000*I\t 2.000*I\t 3.200\t 3.111*I\t42.000\t13.500\t 12.500\t"
                          " 13.000"));
}

TEST_F(GradeReports, SayWhatOthersHaveSavedWhileTheirDialogWasOpen) {
  const struct {
    void (*command)();
    std::function<void()> choose;
  } reports[] = {{RunGradeReport, [&] { ui.row(2601, D).row(2602, Sem1); }},
                 {RunGradeDistribution, [&] { ui.row(2601, Sem1); }},
                 {RunGradePointAverages, [&] { ui.click(2409).type(1101, "9").type(1102, "10"); }},
                 {RunHonorRoll, [&] { ui.click(OK, "Alt"); }},
                 {RunClassRank, [] {}}};
  for (int n = 1; const auto& report : reports) {
    const std::string now = Fmt("Now%d", n++);
    ui.check([&] {
      run("UPDATE " + SqlName(names::Students) + " SET LastName='" + now + "'");
      run("UPDATE " + SqlName(names::Courses) + " SET CourseName='" + now + "'");
    });
    report.choose();
    if (report.command != RunHonorRoll) ui.click(OK);
    print();
    report.command();
    EXPECT_THAT(ui.printed.back(), testing::Contains(testing::HasSubstr(now)));
  }
}

TEST_F(GradeReports, ShowHowOneAverageComesAbout) {
  Preferences.GradingPeriod = 3;  // the whole year, which only other dialogs offer
  ui.type(1101, "ad").click(2409).click(OK).check([&] {
    EXPECT_EQ(ui.title(), "Cumulative GPA Calculation after Sem 1");
    EXPECT_EQ(ui.text(2507), "3.111");
  });
  ui.system("print", "all").click(1061).click(OK);
  RunShowGPA();
  EXPECT_THAT(page(0), ElementsAre("    Cumulative GPA Calculation after Sem 1 for : Adams, Jo       #102",
                                   "Tr | # | Course | Weight | Gr | Value | Eff Wgt | Grade Pts",
                                   "Previous Year(s): | 12.500 | 40.000",
                                   "s1 | 1 | ENGLISH | 1.000 | A  | 4.000 | * | 0.500 | = | 2.000",
                                   "S1 | 2 | ALGEBRA | 0.500 | F  | 0.000 | * | 0.500 | = | 0.000",
                                   "S1 | 3 | ART | I  | -Incomplete grade-", "Totals | 13.500 | 42.000",
                                   "Cum GPA  =  42.000  /  13.500  =  3.111"));
}

TEST_F(GradeReports, ACourseOutsideTheCumulativeAverageStillEarnsCredit) {
  allCourses[Art].GpaVal = 1;
  const std::vector<CumDetailLine> lines = BuildCumDetailList(schedule({graded(Art, A)}), Term::Sem2, 9);
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_FALSE(lines[0].CountsInGPA);
  EXPECT_EQ(lines[0].EffWeight + lines[0].LinePoints, 0);
  EXPECT_EQ(lines[0].CreditEarned, 0.5);
}
}  // namespace
