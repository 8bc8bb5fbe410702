#include "standards/results/results_window.h"

#include "standards_school.h"

using testing::ElementsAre;

namespace {
enum : ItemId { Done = 1, Delete = 1061, Edit, Save, AddStandard, AddBenchmark, Find = 1101, Name = 2501, List = 2601 };
enum : ItemId { Grade = 1101, Year, Term, Date, Symbol, Comment };
constexpr std::uint32_t Vang = 1, Adams = 2;

class ResultsWindow : public StandardsSchool {
 protected:
  ~ResultsWindow() override { sqlFault = nullptr; }
};

TEST_F(ResultsWindow, ANewResultIsCheckedAndGoesToTheStudentShown) {
  ui.click(AddBenchmark).click(OK).check([&] {
    EXPECT_FALSE(ui.enabled(Save) || ui.enabled(Edit) || ui.enabled(Delete));
  });
  ui.click(AddBenchmark).type(Grade, "8").click(OK).answer("valid result ID for this subject area.");
  ui.type(Symbol, "a")
      .click(OK)
      .answer("valid result ID")
      .type(Symbol, "A")
      .type(Term, "s1")
      .click(OK)
      .answer("valid term");
  ui.type(Term, "Q23")
      .answer("Enter 2-character term values")
      .type(Year, "17-19")
      .click(OK)
      .answer("valid year")
      .type(Year, "17/18")
      .type(Date, "03/04");
  ui.pick(2702, "S2 Shapes").click(OK).answer("A valid benchmark has not been specified");
  ui.pick(2702, 1).pick(2704, "B2 Divides").type(Comment, "Good").click(OK);
  ui.click(AddBenchmark).check([&] { EXPECT_EQ(ui.text(Grade) + " " + ui.text(Date), "8 12/26/17"); });
  ui.pick(2704, 2).type("B").type(Date, "03/04/18").click(OK).answer("A record already exists").click(Cancel);
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "Yes").check([&] { EXPECT_EQ(ui.text(Name), "Vang, Jo"); });
  ui.click(AddStandard).check([&] {
    EXPECT_THAT(ui.text(2705), testing::HasSubstr("G007"));  // the student's grade
    EXPECT_EQ(ui.text(Term), "Q2");                          // as for the previous student
  });
  ui.pick(2702, 1).type("F").click(OK).type(Find, "ad").key("Return").answer("Save changes?", "No");
  ui.check([&] {
    EXPECT_THAT(ui.rows(List), ElementsAre("MA Mathematics", "Standard S1 Numbers", "Benchmark EL B2 Divides",
                                           testing::EndsWith("Grade 7 | 17-18 | 8 | Q2 | 03/04/18 | A | Good")));
  });
  ui.click(Done);
  OpenSBStudentResultsWindow();
  EXPECT_EQ(resultsOf(Adams).size(), 1u);
  EXPECT_TRUE(resultsOf(Vang).empty());
}

TEST_F(ResultsWindow, EditingKeepsAPercentageAndADefinitionThatIsGone) {
  store({result(Adams, ofStandard("G007"), "895"), result(Adams, ofStandard("G009"), "850"),
         result(Adams, ofStandard("C012"), "F")});
  ui.doubleClick(List, 2).check([&] { EXPECT_EQ(ui.text(Symbol), "A"); }).type(Symbol, "A").click(OK);
  ui.doubleClick(List, 3).check([&] { EXPECT_EQ(ui.text(2705), ""); }).type(Comment, "Moved away").click(OK);
  ui.row(List, 4)
      .check([&] { EXPECT_TRUE(ui.enabled(Edit)); })
      .click(Delete)
      .answer("F (this student benchmark record)?", "Yes");
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); }; });
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "Yes").answer(Refused).check([&] {
    EXPECT_EQ(ui.text(Name), "Adams, Jo");
    EXPECT_EQ(resultsOf(Adams).size(), 3u);
    sqlFault = nullptr;
  });
  ui.click(Done).answer("Save changes?", "Yes");
  OpenSBStudentResultsWindow();

  SBResult typed = result(Adams, ofStandard("G007"), "A"), commented = result(Adams, ofStandard("G009"), "850");
  typed.teacher = commented.teacher = "";
  commented.comment = "Moved away";
  EXPECT_THAT(resultsOf(Adams), ElementsAre(typed, commented));
}

TEST_F(ResultsWindow, AResultThatGoesToAnotherBenchmarkKeepsItsInstance) {
  define(BenchmarkInstance, {{ofBenchmark("G005", "B2"), "By ones"}, {ofBenchmark("G007", "B2"), "By tens"}});
  store({result(Adams, ofBenchmark("G007"), "A")});
  ui.doubleClick(List, 3).pick(2704, "B2 Divides").click(OK).click(Done).answer("Save changes?", "Yes");
  OpenSBStudentResultsWindow();
  EXPECT_EQ(resultsOf(Adams).at(0).key, (SBKey{"MA", "S1", "EL", "B2", "G007", "A"}));
}

TEST_F(ResultsWindow, OthersEnterResultsMeanwhileAndWhatTwoHaveChangedIsAskedAbout) {
  const SBResult first = result(Adams, ofStandard("G007"), "A"), theirs = result(Adams, ofStandard("C012"), "B");
  SBResult mine = first;
  mine.teacher = "";
  mine.key.symbol = "F";
  const auto otherDesk = [](const std::vector<SBResult>& results) {
    std::vector<SBResult> now = results;
    EXPECT_TRUE(SaveStudentSBResults(Adams, resultsOf(Adams), now));
  };
  store({first});
  ui.doubleClick(List, 2).type(Symbol, "F").click(OK).check([&] { otherDesk({first, theirs}); }).click(Save);
  ui.check([&] {
    EXPECT_THAT(resultsOf(Adams), ElementsAre(mine, theirs));
    EXPECT_EQ(ui.rows(List).size(), 4u);
  });
  ui.doubleClick(List, 2).type(Symbol, "B").click(OK).check([&] { otherDesk({first, theirs}); }).click(Save);
  ui.answer("Someone else has changed this student's results", "No").click(Done);
  OpenSBStudentResultsWindow();
  EXPECT_THAT(resultsOf(Adams), ElementsAre(first, theirs));
}

TEST_F(ResultsWindow, NothingIsEnteredForADefinitionThatAnotherDeskHasDeleted) {
  ui.click(AddStandard).type(Grade, "7").type(Symbol, "A").click(OK).check([&] {
    define(ResultDef, {symbol("F", "Beginning", 0), symbol("B", "Meets", 80)});
  });
  ui.click(Save).answer("in the meantime:\n\nMA, result A\n").check([&] {
    EXPECT_TRUE(SqlSucceeded(SqlDeleteDependants_SB(errors, Standard, {"MA", "S1"})));
  });
  ui.click(Save).answer("MA S1, ALGEBRA\nMA, result A\n").click(Done).answer("Save changes?", "No");
  OpenSBStudentResultsWindow();
  EXPECT_TRUE(resultsOf(Adams).empty());
}

TEST_F(ResultsWindow, AReadOnlyUserOpensNoResult) {
  store({result(Adams, ofStandard("G007"), "A")});
  SessionPrivileges.StandardsAndBenchmarks = 2;
  ui.doubleClick(List, 2).check([&] { EXPECT_TRUE(ui.visible(2702) && !ui.enabled(AddStandard)); }).click(Done);
  OpenSBStudentResultsWindow();
}
}  // namespace
