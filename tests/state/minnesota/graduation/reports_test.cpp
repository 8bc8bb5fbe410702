#include "sql/tables/Sql_TestScores.h"
#include "state/minnesota/graduation/graduating_school.h"
#include "state/minnesota/graduation/overview/overview_report.h"
#include "state/minnesota/graduation/progress/progress_report.h"
#include "state/minnesota/graduation/summaries/summary_reports.h"
#include "state/minnesota/graduation/test_reports/general_report.h"
#include "state/minnesota/graduation/test_reports/mca_report.h"
#include "state/minnesota/graduation/test_reports/not_passed_report.h"
#include "state/minnesota/graduation/test_reports/summary_report.h"

using namespace BasicResult;
using namespace graduation;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;

namespace {
using TestReports = GraduatingSchool;
constexpr ItemId from = 1101, to = 1102;
constexpr int attempted = 11, complete = 13;

class HighReports : public GraduatingSchool {
 protected:
  HighReports() {
    store({high(adams, "040401", 3), high(adams, "040401", complete), high(adams, "040402", attempted),
           high(adams, "040301", 4), high(baker, "040401", 3)});
    EXPECT_TRUE(WriteGSYFile(2019, {{4, 2, {"040401", "040402", "040403"}}, {4, 0, {"040404"}}, {6, 1, {"060401"}}}));
    ok(SqlWriteStandard_Standards_Courses(errors, 2017, "040403", CourseNumbers{Algebra, Art}));
  }
  UiScript& chooseGrade(const char* grade) { return ui.click(2402).type(from, grade).type(to, grade).click(OK); }
};
}  // namespace

TEST_F(TestReports, NotPassedKnowsEveryRoute) {
  store({mca(adams, 'M', 10, "E"), bst(adams, 'M', XS), bst(adams, 'R', PS), mca(join("ByMca", 11, 2019), 'M', 11, "E"),
         mca(join("Partly", 12, 0), 'M', 11, "P"), bst(join("Exempt", 11, 2019), 'M', EX),
         bst(join("Lep", 11, 2019), 'M', PL)});
  join("Unreported", 11, 2019, notReported);
  ok(SqlWriteStudent_TestScores(errors, join("ByAct", 11, 2019),
                                std::array{TestScoreRec{.IsUsed = true, .Test = "99889910"}}));
  ui.click(2402).click(OK);
  askForFile();
  NotPassedStandardsReport();
  EXPECT_THAT(written(), ElementsAre("#\tID\tName\tGrade\tGrad Standard Year", "  1\t101\tAdams, Jo  \t11\t2019",
                                     "  2\t105\tPartly, Jo  \t12\t    "));
}

TEST_F(TestReports, GeneralShowsMissingTestsButNoWritingBeforeGradeTen) {
  store({bst(baker, 'M', PL), bst(clark, 'W', PS)});
  ui.type(to, "13").click(OK).answer("from 0 to 12").type(to, "10").click(OK);
  askForFile();
  BasicStandardsGeneralReport();
  EXPECT_THAT(
      written(),
      ElementsAre("Name\tGrade\tGrad Year\tStandard\tTest Name\tTest Date\tTest Score\tResult\tComment",
                  "Baker, Jo  \t10\t2020\tR\t\t\t0.0\t--\t", "Baker, Jo  \t10\t2020\tM\tGRAD\t03/01/2018\t72.5\tPL\t",
                  "Baker, Jo  \t10\t2020\tW\t\t\t0.0\t--\t", "Clark, Jo  \t 9\t2021\tR\t\t\t0.0\t--\t",
                  "Clark, Jo  \t 9\t2021\tM\t\t\t0.0\t--\t"));
}

TEST_F(TestReports, SummaryCountsEachStudentsBestResult) {
  store({bst(clark, 'R', PS, DayOf(2014, 3, 1)), bst(clark, 'R', PT, DayOf(2015, 3, 1)), bst(clark, 'R', XS),
         bst(clark, 'M', XS), bst(clark, 'M', EX)});
  for (const int result : {PS, PL, NP}) store({bst(join("Other", 9, 2021), 'R', result)});
  join("Unreported", 9, 2021, notReported);
  ui.click(OK);
  print();
  BasicStandardsSummaryReport();
  EXPECT_THAT(page(0),
              IsSupersetOf({"Grad Year 2021: | 4", "    Reading | 1 | 1 | 0 | 1 | 75.0 | 0 | 0 | 0 | 1 | 0 | 0 | 0",
                            "    Math | 0 | 0 | 0 | 0 | 0 | 0 | 0 | 0 | 1 | 3 | 0", "Not in MARSS Reporting: | 1"}));
}

TEST_F(TestReports, McaPrintsTheChosenTestsAndWritesAll) {
  store({mca(adams, 'M', 3, "D"), mca(adams, 'R', 3, "M"), mca(adams, 'R', 4, "E")});
  for (const bool toFile : {false, true}) {
    ui.pick(2701, "3rd Grade").pick(2702, "Reading").click(OK);
    toFile ? askForFile() : print();
    McaGeneralReport();
  }
  EXPECT_EQ(page(0).size(), 4u);
  EXPECT_EQ(page(0).back(), "Adams, Jo   |  3 | R | MCA-III | 04/12/2017 | 1150 | 7 | M");
  EXPECT_EQ(written().at(0), "StuID\tName\tGrade\tArea\tTest Name\tTest Date\tScore\t%ile\tLevel\tComment");
  EXPECT_EQ(written().at(3), "101      \tAdams, Jo  \t 3\tM\tMCA-III\t04/12/2017\t1150\t7\tD\t");
}

TEST_F(HighReports, ProgressShowsTheBestResultsAndWhatIsLeft) {
  chooseGrade("11");
  print();
  HighStandardsProgressReport();
  const Lines lines = page(0);
  const auto first = std::ranges::find(lines, "Mathematical Concepts and Applications");
  ASSERT_GE(lines.end() - first, 14);
  EXPECT_THAT(Lines(first + 1, first + 13),
              ElementsAre("040401 | Chance-Data Handling | R | Y | COM | 05/02/2017",
                          "040402 | Discrete Functions | R | Y | ATT | 05/02/2017", "NEEDED STANDARDS",
                          "Content Standards", "Number/Name | Courses offering the standard",
                          "Mathematical Concepts and Applications", "Must have 1 of the following:",
                          "040402 | Discrete Functions", "040403 | Algebraic Patterns | ALGEBRA,  ART",
                          "Scientific Concepts and Applications", "Required:", "060401 | Concepts in Biology"));
}

TEST_F(HighReports, ProgressAsFiles) {
  StandardsHighRow row = high(baker, "099401", 0, 0);
  row.Comment = "<b> {1}";
  store({row});
  chooseGrade("10");
  askForFile();
  HighStandardsProgressReport();
  EXPECT_THAT(written(), ElementsAre("Jo Baker\t10\tMathematical Concepts and Applications\t040401\t Chance-Data "
                                     "Handling\tR\tY\t3\t05/02/2017\t\t\t",
                                     "Jo Baker\t10\tEconomics and Business\t099401\t\tR\tY\t   \t\t\t\t"));
  chooseGrade("10").system("print", "html").system("file", file.string()).click(OK);
  HighStandardsProgressReport();
  EXPECT_THAT(
      bytes(),
      HasSubstr("<td width='15%'><font face='Arial, Helvetica, sans-serif' size='1'>&lt;b&gt; {1}</font></td>\r"));
  EXPECT_THAT(bytes(), testing::EndsWith("before the 2000-2001 school year</font></td>\r</tr></table>\r"));
}

TEST_F(HighReports, SummariesCountAStandardOnceAStudent) {
  for (const auto report :
       {HighStandardsSummaryReport, HighStandardsTotalsByStudent, HighStandardsResultsDistribution}) {
    ui.printed.clear();
    ui.type(from, "12").click(OK);
    print();
    report();
    Lines lines;
    for (const Lines& sheet : ui.printed) lines.insert(lines.end(), sheet.begin(), sheet.end());
    EXPECT_THAT(lines, Contains(HasSubstr("Grade 9 to 12")));
    if (report == HighStandardsSummaryReport)
      EXPECT_THAT(lines, IsSupersetOf({"040401 - Chance-Data Handling | 2", "040402 - Discrete Functions | <none>"}));
    else if (report == HighStandardsTotalsByStudent)
      EXPECT_THAT(Lines(lines.end() - 3, lines.end()),
                  ElementsAre("Clark, Jo   | .", "Baker, Jo   | 1", "Adams, Jo   | 1"));
    else
      EXPECT_THAT(lines,
                  IsSupersetOf({"Student Count: 3 | Average # of completed standards: 0.67",
                                "Totals: | . | . | . | 2 | . | . | . | . | . | . | 1 | 1 | . | . | . | . | . | ."}));
  }
}

TEST_F(HighReports, OverviewCountsRegisteredCoursesAsPending) {
  join("Dahl", 11, 2019);
  for (const bool assumePassing : {false, true}) {
    print();
    RunRequiredStandardsOverview({2019, assumePassing});
  }
  EXPECT_THAT(page(0), ElementsAre("Graduation Standard Year 2019", "Subject Area | Deficient | Potentially Deficient",
                                   "Mathematical Concepts and Applications | 1 | 1", "Must have 2 of the following:",
                                   "040401 | Chance-Data Handling", "040402 | Discrete Functions",
                                   "040403 | Algebraic Patterns", "Deficient", "Dahl, Jo", "Potentially Deficient",
                                   "Adams, Jo", "Scientific Concepts and Applications | 2 | 0",
                                   "Required:", "060401 | Concepts in Biology", "Deficient", "Adams, Jo", "Dahl, Jo"));
  EXPECT_THAT(page(1), Not(Contains(HasSubstr("Potentially"))));
}
