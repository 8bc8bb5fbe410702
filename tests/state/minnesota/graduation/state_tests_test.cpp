#include "state/minnesota/graduation/graduating_school.h"
#include "testscores/main_results/main_results_import.h"

using namespace BasicResult;
using testing::ElementsAre;

namespace {
using StateTests = GraduatingSchool;

MNDSRImportRec lineOf(const char* test, char subject, int grade, int tenths) {
  return {.StateStudentID = "0625000001001",
          .TestText = test + std::string(1, subject),
          .Subject = subject,
          .Date = DayOf(2018, 3, 1),
          .Grade = grade,
          .IsVSCode = true,
          .Strands = {{subject == 'W' ? "RSCO" : "SSCO", tenths}}};
}

constexpr ImportOptions everything{true, true, true, true, true, true, true, true};
}  // namespace

TEST(StateTestResults, PassFromTheirBoundaryOn) {
  const struct {
    const char* test;
    char subject;
    int grade, lowestPass;
  } cases[] = {{"GRAD", 'R', 11, 500}, {"GRAD", 'M', 7, 500}, {"GRAD", 'M', 6, 5900},
               {"BST", 'M', 8, 6000},  {"BST", 'R', 6, 5900}, {"GRAD", 'W', 9, 30}};
  for (const auto& [test, subject, grade, lowestPass] : cases)
    for (const auto& [tenths, yes, result] : {std::tuple(lowestPass, false, PS),
                                              {lowestPass - 1, false, XS},
                                              {lowestPass, true, PT},
                                              {lowestPass - 1, true, XT}}) {
      MNDSRImportRec line = lineOf(test, subject, grade, tenths);
      line.AnyYesFlag = yes;
      EXPECT_EQ(BuildGradStandardsRow(line, line.Strands[0]).BasicResult, result) << line.TestText << tenths;
    }
  const StandardsBasicRow byMca = BuildGradStandardsRow(lineOf("GRAD", 'R', 11, 0), {"SSCO", 480, 'M'});
  EXPECT_EQ(byMca.BasicResult, PS);
  EXPECT_EQ(byMca.Comment, "M Passed due to MCA test score");
}

TEST_F(StateTests, CountForGraduationFromTheirGradeOn) {
  for (const auto& [subject, grade] : {std::pair<char, std::int16_t>('W', 9), {'R', 10}, {'M', 11}}) {
    EXPECT_TRUE(TestResult_MeetsStandard(mca(adams, subject, grade, "M"))) << subject;
    EXPECT_FALSE(TestResult_Counts(mca(adams, subject, grade - 1, "E"))) << subject;
    StandardsBasicRow failed = mca(adams, subject, grade, "P");
    EXPECT_TRUE(TestResult_Counts(failed) && !TestResult_MeetsStandard(failed)) << subject;
    failed.ProfLevel = 0;
    EXPECT_FALSE(TestResult_Counts(failed)) << subject;
  }
}

TEST_F(StateTests, AreImportedOnceAndThenReplaced) {
  std::vector<MNDSRImportRec> file{lineOf("MCA-III", 'M', 11, 3505), lineOf("GRAD", 'W', 9, 35),
                                   lineOf("MTAS", 'M', 11, 2000), lineOf("GRAD", 'R', 11, 510),
                                   lineOf("GRAD", 'M', 11, 510)};
  file[0].Strands.push_back({"MNPR", 640});
  file[0].RecordScoreChar = 'P';
  file[0].LearningLocator = "1234";
  file[1].IsVSCode = false;
  file[1].DsrTestCode = "ABS";
  file[3].StateStudentID.pop_back();
  StudentSummaryRecord stranger = MemoryList[StrangersNumber];
  stranger.MarssAlternateID = file[4].StateStudentID = "0625000000099";
  MemList_Put(StrangersNumber, stranger);
  ui.check([&] {
      EXPECT_THAT(ui.rows(2601), ElementsAre("Number of records in the import file:  5",
                                             "Number of BST/GRAD or MCA test records created:  2",
                                             "Number of BST/GRAD or MCA test records updated:  0",
                                             "Number of test records skipped (not BST/GRAD or MCA records):  1"));
    }).click(OK);
  ImportMNTestsIntoGradStandards(file, everything);
  const Seconds1904 day = DayOf(2018, 3, 1);
  EXPECT_THAT(testsOf(adams, McaRecord), ElementsAre(StandardsBasicRow{adams, McaRecord, 'M', 64, day, 350, 11, 116,
                                                                       "MCA-IIIM", "Learning Locator 1234"}));
  EXPECT_THAT(testsOf(adams, BstRecord),
              ElementsAre(StandardsBasicRow{adams, BstRecord, 'W', NT, day, 0, 0, 0, "GRADW", "ABS"}));

  file[1].IsVSCode = true;
  EXPECT_EQ(RunGradStandardsImport(file, everything)->updated, 2);
  EXPECT_THAT(testsOf(adams, BstRecord),
              ElementsAre(StandardsBasicRow{adams, BstRecord, 'W', PS, day, 35, 0, 0, "GRADW"}));
}

TEST_F(StateTests, AreImportedWholeOrTheUserIsTold) {
  std::vector<MNDSRImportRec> file{lineOf("GRAD", 'R', 11, 480)};
  ASSERT_TRUE(RunGradStandardsImport(file, everything));
  const auto before = testsOf(adams, BstRecord);
  file = {lineOf("GRAD", 'R', 11, 510), lineOf("GRAD", 'M', 11, 510)};
  for (const char* verb : {"UPDATE `Standards_Basic", "INSERT INTO `Standards_Basic", "COMMIT"}) {
    sqlFault = [&, writing = false](std::string_view text) mutable {
      writing |= text.starts_with("UPDATE `Standards_Basic");
      if (!writing || !text.starts_with(verb)) return false;
      return std::exchange(writing, false);  // once: the lock can be released
    };
    ui.answer("refused").answer("results were not imported");
    ImportMNTestsIntoGradStandards(file, everything);
    sqlFault = {};
    EXPECT_EQ(testsOf(adams, BstRecord), before) << verb;
  }
  lockAtAnotherDesk();
  ui.answer("Unable to lock the standards").answer("results were not imported");
  ImportMNTestsIntoGradStandards(file, everything);
  EXPECT_EQ(testsOf(adams, BstRecord), before);
}

TEST_F(StateTests, GradesEightAndNineGetTheirYearFromWhoeverMayChangeIt) {
  join("Eight", 8, 0);
  join("Nine", 9, 0);
  join("Ten", 10, 0);
  join("Late", 9, 2023);
  ui.answer("Some Graduation Standard Years need updating.");
  SessionPrivileges.StateReporting = readOnly;
  EXPECT_TRUE(LoadGradStandardsInfo());
  EXPECT_EQ(GetStudentGradStandardYear(1004), 0);
  SessionPrivileges.StateReporting = makeChanges;
  EXPECT_TRUE(LoadGradStandardsInfo());
  for (const auto& [student, year] : {std::pair(1004u, 2022), {1005u, 2021}, {1006u, 0}, {1007u, 2023}})
    EXPECT_EQ(GetStudentGradStandardYear(student), year);
}
