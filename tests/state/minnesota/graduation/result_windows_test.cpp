#include "state/minnesota/graduation/results/result_windows.h"

#include "state/minnesota/graduation/graduating_school.h"
#include "state/minnesota/graduation/results/student_results.h"

using namespace BasicResult;
using namespace graduation;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {
using ResultWindows = GraduatingSchool;
constexpr ItemId sheet = 2601, erase = 1061, printButton = 1062, save = 1063, add = 1064, year = 1102, narrative = 1103,
                 mark = 2706;
constexpr const char* writeFailed = "";  // the server's own words
}  // namespace

TEST_F(ResultWindows, ABstRowIsTypedLikeASheetAndTheNextTakesItsNameAndDate) {
  ui.cell(sheet, {0, 1}).type("m").key("Tab").type("GRAD 2").key("Tab");
  ui.type("5/7/94").key("Tab").answer("Please enter a date after 1994.").type("5/7").key("Tab");
  ui.type("1000").key("Tab").answer("between 0.0 and 100.0").type("72.46").key("Tab");
  ui.type("p")
      .key("Tab")
      .answer("PS, XS, PT")
      .type("no")
      .key("Tab")
      .answer("PS, PT, PI")
      .type("xs")
      .key("Tab")
      .type("ill");
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "Yes");
  ui.key("Alt+A").key("Tab", 3).type("50").click(save).answer("must include a result").type("ps").click(OK);
  ui.answer("Save changes?", "Yes");
  BstGradResultsWin_Open();
  const Seconds1904 may = DayOf(2018, 5, 7);
  EXPECT_THAT(testsOf(adams, BstRecord),
              ElementsAre(StandardsBasicRow{adams, BstRecord, 'M', XS, may, 725, 0, 0, "GRAD 2", "ill"}));
  EXPECT_THAT(testsOf(baker, BstRecord),
              ElementsAre(StandardsBasicRow{baker, BstRecord, 'M', PS, may, 500, 0, 0, "GRAD 2"}));
}

TEST_F(ResultWindows, RowsWithoutResultGoAndTheOthersArePrintedAsShown) {
  store({bst(adams, 'W', PT), bst(adams, 'M', XS), bst(adams, 'R', NP), mca(adams, 'M', 11, "E")});
  ui.cell(sheet, {1, 1}).check([&] { EXPECT_EQ(ui.rows(sheet).size(), 7u); });
  ui.cell(sheet, {3, 2}).check([&] { EXPECT_EQ(ui.rows(sheet).size(), 7u); });  // they stay under the mouse
  ui.type("Second").click(printButton);
  print()
      .cell(sheet, {0, 0})
      .click(erase)
      .answer("Delete this result?", "Yes")
      .type(year, "2o19")
      .click(save)
      .answer("Enter a year");
  ui.type(year, "").click(save).check([&] { EXPECT_EQ(ui.text(year), "2019"); }).click(OK);
  BstGradResultsWin_Open();
  EXPECT_THAT(page(0), Contains("Student Name: | Adams, Jo   | Graduation Standard Year: | 2019"));
  EXPECT_THAT(page(0), Contains("MATH | Second | 03/01/2018 | 72.5 | Not Passed Standard (XS)"));
  EXPECT_THAT(page(0), Contains(testing::EndsWith("Not Passed (NP)")));
  EXPECT_EQ(testsOf(adams, BstRecord).size(), 2u);
  EXPECT_EQ(testsOf(adams, McaRecord).size(), 1u);
}

TEST_F(ResultWindows, ACorrectedLetterOrNumberLeavesTheRestOfTheResult) {
  store({bst(adams, 'R', PS)});
  ui.cell(sheet, {0, 1}).type("w").click(OK).answer("Save changes?", "Yes");
  BstGradResultsWin_Open();
  EXPECT_THAT(testsOf(adams, BstRecord), ElementsAre(bst(adams, 'W', PS)));
  store({high(adams, "030401", 2, DayOf(2000, 2, 1))});
  ui.cell(sheet, {0, 1}).type("30402").click(OK).answer("Save changes?", "Yes");
  HighStandardsWin_Open();
  EXPECT_THAT(standardsOf(adams), ElementsAre(high(adams, "030402", 2, DayOf(2000, 2, 1))));
}

TEST_F(ResultWindows, ALetterCorrectedLateKeepsTheTypedNameAndDate) {
  ui.click(add).stream("r Tab Old Tab 4/2 Tab 40 Tab ps", UiScript::OneByOne);
  ui.click(add).stream("m Tab First Tab 5/7 Tab 50 Tab ps", UiScript::OneByOne);
  ui.click(add).stream("r Tab Later Tab 3/1 Tab Backtab Backtab Backtab m Tab Tab Tab 60 Tab ps", UiScript::OneByOne);
  ui.click(add).stream("m Tab Tab Tab 70 Tab ps", UiScript::OneByOne);
  ui.click(add).stream("r Tab Tab Tab 80 Tab ps", UiScript::OneByOne).click(OK).answer("Save changes?", "Yes");
  BstGradResultsWin_Open();
  std::vector<std::string> results;
  for (const StandardsBasicRow& row : testsOf(adams, BstRecord))
    results.push_back(
        Fmt("%c %s %s %d", row.BasicTest, row.TestName.c_str(), Date_ToText(row.TestDate).c_str(), row.TestScore));
  EXPECT_THAT(results,
              testing::UnorderedElementsAre("R Old 04/02/18 400", "M First 05/07/18 500", "M Later 03/01/18 600",
                                            "M Later 03/01/18 700", "R Old 04/02/18 800"));
}

TEST_F(ResultWindows, McaCellsRefuseWhatIsOutOfRange) {
  store({mca(adams, 'S', 8, "D")});
  ui.cell(sheet, {0, 2}).type("13").key("Tab").answer("Please enter a grade level").type("10").key("Tab", 3);
  ui.type("10000").key("Tab").answer("between 0 and 9999").type("1050").key("Tab").type("88").key("Tab");
  ui.type("d").key("Tab").answer("valid proficiency level").type("M").click(printButton);
  print().click(OK).answer("Save changes?", "Yes");
  McaResultsWin_Open();
  EXPECT_THAT(page(0), Contains("SCIENCE | 10 | MCA-III | 04/12/2017 | 1050 | 88 | M"));
  EXPECT_THAT(testsOf(adams, McaRecord),
              ElementsAre(StandardsBasicRow{adams, McaRecord, 'S', 88, DayOf(2017, 4, 12), 1050, 10, 113, "MCA-III"}));
}

TEST_F(ResultWindows, HighStandardsWithYearAndNarrative) {
  store({high(adams, "030401", 2, DayOf(2000, 2, 1)), high(adams, "030401", 3, DayOf(1999, 5, 1))});
  ok(SqlWriteStudent_Standards_Narratives(errors, {adams, "Moved here"}));
  ui.cell(sheet, {1, 0})
      .key("Down")
      .key("Space")
      .type("50409")
      .key("Tab")
      .answer("valid Content Standard number")
      .type("10401")
      .key("Tab");
  ui.type("x").key("Tab").answer("Please enter a Status code").type("e").key("Tab").type("y").key("Tab");
  ui.type("pas").key("Tab").type("3/15/99").click(printButton);
  print().type(year, "2020").click(narrative).key("Ctrl+A").key("Del").click(OK).answer("Save changes?", "Yes");
  HighStandardsWin_Open();
  EXPECT_THAT(page(0), Contains("030401 | Lit-Arts Cr-Perf - Dance | R | Y | 3 | 05/01/1999"));
  EXPECT_THAT(page(0), Not(Contains(HasSubstr("02/01/2000"))));
  EXPECT_THAT(page(0), Contains("Narrative: | Moved here"));
  EXPECT_EQ(page(0).back(), "Adams, Jo   | Page 1 of 1");
  const StudentStandards saved = ReadHighStandards(adams).value();
  EXPECT_EQ(saved.rows.at(0), (StandardsHighRow{adams, "010401", 5, DayOf(1999, 3, 15), 0, "", "", "", 'E', 'Y'}));
  EXPECT_EQ(saved.rows.size(), 3u);
  EXPECT_EQ(saved.year, 2020);
  EXPECT_EQ(saved.narrative, "");
}

TEST_F(ResultWindows, AFailedSaveChangesNothing) {
  store({high(adams, "030401", 2)});
  const StudentStandards stored = ReadHighStandards(adams).value();
  ui.cell(sheet, {0, 5}).type("4").type(year, "2020");
  ui.check([] {
    sqlFault = [](std::string_view text) {
      return text.starts_with("UPDATE") && text.find("`GradStandardYear`") != text.npos;
    };
  });
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "Yes").answer(writeFailed).check([&] {
    sqlFault = {};
    EXPECT_THAT(ui.text(2703), HasSubstr("Adams"));
    EXPECT_TRUE(ui.enabled(save));
    EXPECT_EQ(standardsOf(adams), stored.rows);
  });
  ui.click(save).click(OK);
  HighStandardsWin_Open();
  EXPECT_EQ(standardsOf(adams).at(0).Result, 4);
}

TEST_F(ResultWindows, KeepWhatAnotherDeskEntersAndAskAboutTheSame) {
  store({high(adams, "030401", 2)});
  const auto otherDesk = [&](const auto& change) {
    const StudentStandards before = ReadHighStandards(adams).value();
    StudentStandards after = before;
    change(after);
    EXPECT_TRUE(SaveHighStandards(after, before));
  };
  ui.cell(sheet, {0, 5}).type("4").check([&] {
    otherDesk([](StudentStandards& theirs) {
      theirs.rows.push_back(high(adams, "010401", 3));
      theirs.narrative = "Theirs";
    });
  });
  ui.click(save).check([&] { EXPECT_EQ(standardsOf(adams).size(), 2u); }).type(narrative, "Mine").check([&] {
    otherDesk([](StudentStandards& theirs) { theirs.narrative = "New"; });
  });
  ui.click(OK).answer("Save changes?", "Yes").answer("Someone else has changed this student's results", "No");
  HighStandardsWin_Open();
  EXPECT_EQ(ReadHighStandards(adams)->narrative, "New");
}

TEST_F(ResultWindows, AreReadOnlyWithoutTheRight) {
  SessionPrivileges.StateReporting = 2;
  ui.check([&] {
    EXPECT_TRUE(ui.visible(mark));
    EXPECT_THAT(ui.rows(sheet), Not(Contains(HasSubstr("new"))));
  });
  ui.type(year, "3").answer("read-only privileges").check([&] { EXPECT_EQ(ui.text(year), "2019"); }).click(OK);
  BstGradResultsWin_Open();
}
