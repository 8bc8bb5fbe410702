#include <gmock/gmock.h>

#include "session/built_in_menus.h"
#include "session/codes/test_codes.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/locks.h"
#include "sql/tables/Sql_LockTables.h"
#include "students/records/grad_standards.h"
#include "students/records/student_records.h"
#include "support/database.h"
#include "support/district.h"
#include "support/fixed_clock.h"
#include "support/students.h"
#include "support/ui_script.h"
#include "testscores/query/query_dialog.h"
#include "testscores/records/test_scores_window.h"
#include "testscores/selections/selections_window.h"
#include "testscores/student_scores.h"

using testing::AllOf;
using testing::Contains;
using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {
constexpr ItemId list = 2601, erase = 1061, print = 1062, save = 1063, edit = 1064, add = 1065, display = 2703;
constexpr ItemId family = 2702, date = 1101, score = 1103, result = 1106, level = 1107, percentile = 1109;
constexpr std::uint32_t adams = 1, baker = 2;
constexpr std::uint8_t makeChanges = 1, readOnly = 2, noAccess = 3;

Seconds1904 march(std::int16_t day) { return Date_RecordToSeconds({2017, 3, day}); }

class TestScores : public testing::Test {
 protected:
  TestScores() {
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Make({&names::TestScores, &names::Standards_Basic});
    SqlErrorList errors;
    for (const TableName* lock : {&names::Lock_TestScoresFile, &names::Lock_Standards})
      EXPECT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, *lock)));
    StateSelector = Minnesota;
    TestDatabase_Make(
        {&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther, &names::StudentLunch});
    MemList_Set({});
    for (const int n : {adams, baker}) {
      StudentSummaryRecord student;
      student.LastName = n == adams ? "Adams" : "Baker";
      student.Gender = n == adams ? 'F' : 'M';
      student.Grade = 9;
      student.IsMember = student.IsInUse = true;
      student.DbBuildingNumber = 5;
      student.StuRefNum = student.StudentID = n;
      TestStudent_Store(student);
    }
    SessionPrivileges.Grades = SessionPrivileges.StateReporting = makeChanges;
    Preferences.TestScoreDisplay = 0;
    Preferences.TestCodeSelections = {{{1, 0, "80100201"}, {1, 0, "99880001"}}};
    put(adams, first);
  }
  static void put(std::uint32_t student, StudentScores scores) {
    StudentScores before = stored(student);
    EXPECT_TRUE(SaveStudentTestScores(student, scores, before));
  }
  static StudentScores stored(std::uint32_t student = adams) { return ReadStudentTestScores(student).value(); }

  const StudentScores first{{{adams, march(1), true, "80100204", "8", "21", 7, "", MonthAndYearOnly},
                             {adams, march(2), true, "00000007", "8", "unknown"}},
                            {{adams, McaRecord, 'M', 55, march(3), 850, 8, 113, "MCA-III"}}};
  const TestDistrict district;
  const FixedClock december{{2017, 12, 4}};
  UiScript ui;
};

TEST(TestScoreDate, TellsWhatIsKnown) {
  EXPECT_EQ(FormatTestScoreDate(march(15), WholeDate), "03/15/17");
  EXPECT_EQ(FormatTestScoreDate(march(15), MonthAndYearOnly), "03/17");
  EXPECT_EQ(FormatTestScoreDate(march(15), YearOnly), "2017");
  EXPECT_EQ(FormatTestScoreDate(0, YearOnly), "");
}

TEST_F(TestScores, EditsKeepWhatWasNotTouchedAndStayWithTheirStudent) {
  ui.row(list, 0).click(edit).type(score, "22").click(OK).row(list, 1).click(edit);
  ui.type(percentile, "5").click(OK).answer("valid percentile").type(percentile, "05");
  ui.type(level, "d").click(OK).answer("valid proficiency").type(level, "E").click(OK);
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "Yes");
  ui.click(add)
      .type(date, "12/07")
      .click(OK)
      .answer("years at school")
      .type(date, "10/16")  // could also be October 16 this fall
      .click(OK)
      .answer("years at school")
      .type(date, "3/17")
      .type(score, "30")
      .click(OK)
      .click(save);
  ui.click(add).click(OK).click(OK).answer("Save changes?", "No");
  OpenTestScoresWindow();
  StudentScores expected = first;
  expected.scores[0].Score = "22";
  expected.results[0].BasicResult = 5;
  expected.results[0].ProfLevel = 105;
  EXPECT_EQ(stored(), expected);
  EXPECT_THAT(stored(baker).scores, ElementsAre(TestScoreRec{baker, march(1), true, "80100201", "9", "30"}));
}

TEST_F(TestScores, KeepsBstScoresInTenthsAndForgetsADeletedOne) {
  ui.key("PgDown").click(add).pick(family, 2).type(date, "3/4/17").type(score, "1000").click(OK).answer("between 0.0");
  ui.type(score, "55.55").click(OK).answer("must include a result").type(result, "no").click(OK).answer("PS, PT");
  ui.type(result, "xs").click(OK).click(save);
  ui.check([] {
    EXPECT_THAT(stored(baker).results, ElementsAre(StandardsBasicRow{baker, BstRecord, 'M', 2, march(4), 555}));
  });
  ui.row(list, 0).click(edit).pick(family, 1).click(OK).answer("Unable to switch test").click(Cancel);
  ui.click(erase).answer("Delete the score of", "Yes").click(save).click(OK);
  OpenTestScoresWindow();
  EXPECT_EQ(stored(baker), StudentScores{});
}

TEST_F(TestScores, TheRowThatChangesDecidesWhichRightIsNeeded) {
  EXPECT_TRUE(CheckGradStandardYears());  // otherwise read-only users are told of the missing years
  SessionPrivileges.StateReporting = readOnly;
  ui.row(list, 1).check([&] { EXPECT_FALSE(ui.enabled(edit) || ui.enabled(erase)); });
  ui.click(add).pick(family, 2).type(result, "PS").click(OK).answer("privileges to create MN Test Record");
  ui.row(list, 0).click(erase).answer("", "No").click(erase).answer("", "Yes").click(save).click(OK);
  OpenTestScoresWindow();
  EXPECT_EQ(stored(), (StudentScores{{first.scores[1]}, first.results}));

  SessionPrivileges.Grades = readOnly;
  ui.click(add).click(OK).answer("privileges to create Test Record").click(OK);
  OpenTestScoresWindow();
}

TEST_F(TestScores, AFailedSaveLeavesBothTablesAndTheEdits) {
  ui.row(list, 0).click(erase).answer("", "Yes").row(list, 0).click(edit).type(score, "1").click(OK);
  ui.check([] {
    sqlFault = [](std::string_view text) {
      return text.starts_with("INSERT") && text.find("Standards_Basic") != text.npos;
    };
  });
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "Yes").answer("refused the statement").check([&] {
    sqlFault = nullptr;
    EXPECT_EQ(stored(), first);
  });
  ui.click(save).click(OK);
  OpenTestScoresWindow();
  EXPECT_EQ(stored().scores.size(), 1u);
  EXPECT_EQ(stored().results.at(0).TestScore, 1);
}

TEST_F(TestScores, OthersEnterScoresMeanwhileAndWhatTwoHaveChangedIsAskedAbout) {
  const TestScoreRec added{adams, march(9), true, "80100201", "8", "30"};
  const auto otherDesk = [](const auto& change) {
    StudentScores scores = stored();
    change(scores);
    put(adams, scores);
  };
  ui.row(list, 0).click(erase).answer("", "Yes").check([&] {
    otherDesk([&](StudentScores& scores) {
      scores.scores.push_back(added);
      scores.results[0].TestScore = 7;
    });
  });
  ui.click(save);
  ui.check([&] {
    EXPECT_THAT(stored().scores, ElementsAre(first.scores[1], added));
    EXPECT_EQ(stored().results[0].TestScore, 7);
  });
  ui.row(list, 0).click(edit).type(score, "31").click(OK).check([&] {
    otherDesk([](StudentScores& scores) { scores.scores[1].Score = "32"; });
  });
  ui.click(save).answer("Someone else has changed this student's test scores", "No").click(OK);
  OpenTestScoresWindow();
  EXPECT_EQ(stored().scores.at(1).Score.str(), "32");

  ui.row(list, 0).click(edit).type(date, "3/10/17").click(OK).check([&] {
    otherDesk([](StudentScores& scores) { scores.scores[1].Date = march(11); });
  });
  ui.click(save).answer("Someone else has changed", "Yes").click(OK);
  OpenTestScoresWindow();
  EXPECT_EQ(stored().scores.size(), 2u);
  EXPECT_EQ(stored().scores.at(1).Date, march(10));
}

TEST_F(TestScores, PrintsWhatIsDisplayed) {
  Preferences.TestCodeSelections[2] = {1, 0, "99990001"};
  ui.pick(display, 2).check([&] { EXPECT_THAT(ui.rows(list), ElementsAre(HasSubstr("850"))); });
  ui.click(print).system("print", "all").click(OK).click(OK);
  OpenTestScoresWindow();
  ASSERT_EQ(ui.printed.size(), 1u);
  EXPECT_THAT(ui.printed[0],
              AllOf(Contains(HasSubstr("03/03/17")), Contains(HasSubstr("1 test score records out of 3"))));
}

TEST_F(TestScores, TheQueryCountsScoresAndListsAllOfThoseWhoReachedTheMark) {
  constexpr ItemId test = 2701, endDate = 1102, endGrade = 1104, from = 1106, to = 1107, summary = 1001,
                   students = 1002;
  const auto act = [](std::int16_t day, const char* grade, const char* points) {
    return TestScoreRec{0, march(day), true, "80100201", grade, points};
  };
  put(adams, {{act(1, "8", "19"), act(9, "8", "25.5"), act(10, "8", "22"), first.scores[0]}});
  put(baker, {{act(2, "7", "26"), act(2, "9", "22")}});
  Preferences.TestQuerySummary = Preferences.TestQueryStudentList = 0;
  Preferences.TestCodeSelections[2] = {1, 0, "80100202"};
  SessionPrivileges.Sensitive = noAccess;
  ui.pick(test, "ACT - English: Usage-Mechanics Scaled").pick(test, 1);
  ui.type(date, "3/1/17").type(endDate, "2/1/17").click(OK).answer("start date is later").type(endDate, "2/37/17");
  ui.type(endGrade, "13")
      .click(OK)
      .answer("from 0 to 12")
      .type(endGrade, "8")
      .type(from, "25")
      .type(to, "20")
      .click(summary)
      .click(students);
  ui.click(OK).system("print", "all").click(OK).click(Cancel);
  RunTestScoresQuery();
  ASSERT_EQ(ui.printed.size(), 1u);
  const auto& page = ui.printed[0];
  EXPECT_THAT(page, Contains(AllOf(HasSubstr("03/01/17 to 03/09/17"), HasSubstr("From 20 to 25"))));
  EXPECT_THAT(page, Contains(ContainsRegex("Total.*1 +/ +2.*50.00.*0 +/ +1.*0.00.*1 +/ +3.*33.33")));
  EXPECT_THAT(page, Contains(HasSubstr("Adams")).Times(2));
  EXPECT_THAT(page, Not(Contains(ContainsRegex("Baker|Lunch"))));
}

TEST_F(TestScores, SelectionsMarkOneFamilyAndOnlyWhenSaved) {
  constexpr ItemId families = 2602, saveMarks = 1061, all = 1063, onTranscripts = 1002;
  Preferences.TestCodeSelections = {};
  ui.row(families, 3)
      .click(all)
      .click(onTranscripts)
      .click(OK)
      .cell(list, {0, 0})

      .click(saveMarks);
  ui.row(families, 4).click(all).click(OK).click(OK).answer("Save changes?", "No");
  TestScoreSelectionsDialog();
  EXPECT_THAT(ListedTestFamilies(true), ElementsAre(3));
  EXPECT_EQ(TestCodesOfFamily(3, true).size(), TestCodesOfFamily(3, false).size() - 1);
  for (const TestCodeSelection& slot : Preferences.TestCodeSelections) ASSERT_FALSE(slot.OnTranscript);
}
}  // namespace
